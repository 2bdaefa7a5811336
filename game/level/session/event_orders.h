// Needs of guests that count for a live event. The event says how many of them a level has; the level hands them out and counts them.
#pragma once

#include "engine/graphics/picture.h"

namespace Vantrel {

// In the order in which a level tells, asks and shows them.
enum class LiveEvent { BattlePass, WinStreak, RecallTask, Valentine, LevelRush, EasterEgg };

struct EventOrders {
  int all = 0;
  engine::Picture food = {};  // what the need shows, where it is a certain one
  int remain = 0, finished = 0;  // the level's
};

}  // namespace Vantrel
