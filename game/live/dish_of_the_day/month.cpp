// Registers the window of the dish of the day for the simulated month of tools/month.
// FixedName() returns the name that the simulation's record gives a window.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kDishes = {{.path = "EventLevelRush/UIEventLevelRush", .name = FixedName("dish of the day")}};

}  // namespace Vantrel
