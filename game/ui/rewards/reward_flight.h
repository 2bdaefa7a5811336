// A reward that the player has got already flies to its counter on the main screen, which counts on as it arrives.
#pragma once

#include "engine/base/math.h"

namespace Vantrel {

struct RewardFlight {
  float seconds = 1.2f;
  engine::Vec2 to;         // in the world; (0, 0): its counter
  bool hasSpark = true;
};
void FlyToCounter(int itemId, int count, engine::Vec2 from, const RewardFlight& flight = {});

}  // namespace Vantrel
