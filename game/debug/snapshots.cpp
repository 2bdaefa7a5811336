#include "game/debug/debug_model.h"
namespace Vantrel {
void DebugModel::ResetStorage(const std::string&) {}
}  // namespace Vantrel
