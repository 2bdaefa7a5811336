#include "engine/animation/authored_json.h"

namespace engine {

// In a file of its own, because the JSON library's parser takes long to compile.
Json ParseJson(std::string_view text) { return Json::parse(text); }

}  // namespace engine
