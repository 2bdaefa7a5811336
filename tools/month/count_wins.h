// Checks whether a level that the player has lost again and again can be won at all.
#pragma once

#include <cstdint>
#include <string>

#include "tools/player/player.h"

namespace Vantrel {

constexpr int kGameCount = 100;
// Plays the level kGameCount times, always from this profile and this time (UTC). Returns how many games were won.
int CountWins(const std::string& profile, int levelId, const Skill& skill, std::int64_t nowMillis);

}  // namespace Vantrel
