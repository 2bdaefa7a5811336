// JSON from outside whose shape nobody knows. For source files: the parser takes long to compile.
#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

namespace engine {

// Discarded when the text is no JSON. What is nested deeper than anything of ours is left out: copying and writing a value call
// themselves for each level, and a hundred thousand levels would end the game.
template <class Tree = nlohmann::ordered_json>
Tree ParseTree(std::string_view text) {
  return Tree::parse(text, [](int depth, auto, auto&) { return depth < 64; }, false);
}

}  // namespace engine
