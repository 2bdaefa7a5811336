// A player's game, begun anew and brought to any level.
#pragma once

#include <string_view>

namespace Vantrel {

bool BeginNewGame(unsigned seed);  // the first profile and the tables, in the running world; false: the tables can't be read

// Opens the level's hotel as somebody sees it who has come so far, with upgrades that he could pay until then ("planned"), "all" or "none".
void ReachLevel(int levelId, std::string_view upgrades);

}  // namespace Vantrel
