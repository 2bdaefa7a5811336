// A font with only the letters that the game may need.
#pragma once

#include <string>

#include "tools/content/recipe.h"

namespace content {

// `letters` names ranges of a character set, as iconv knows it, by their first bytes: "EUC-JP:A1-A5,B0-CF"; "all" keeps all.
// The names inside the font are left out: some licences keep theirs for the whole font.
std::string SubsetFont(const FontRecipe& recipe);

}  // namespace content
