#include "engine/animation/authored_json.h"

namespace engine {

Json ParseJson(std::string_view text) { return Json::parse(text); }

}  // namespace engine
