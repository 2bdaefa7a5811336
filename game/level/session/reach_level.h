// Brings the player's game forward to any level, for developers and simulated players.
#pragma once

#include <string_view>

namespace Vantrel {

// Opens the level's hotel as somebody sees it who has come so far, with upgrades that he could pay until then ("planned"), "all" or "none".
void ReachLevel(int levelId, std::string_view upgrades);

}  // namespace Vantrel
