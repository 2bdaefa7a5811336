#include "game/home/windows/star_windows.h"

namespace Vantrel {

COMPONENT(UILackOfStarHelpController);

}  // namespace Vantrel
