// Whether somebody who has lost a level again and again can win it at all.
#pragma once

#include <cstdint>
#include <string>

#include "tools/player/player.h"

namespace Vantrel {

constexpr int kGames = 100;
int WonOfHundred(const std::string& profile, int levelId, const Skill& skill, std::int64_t now);

}  // namespace Vantrel
