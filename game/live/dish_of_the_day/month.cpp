// Registers the window of the dish of the day for the simulated month of tools/month.
// FixedName() is for windows whose name never changes.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kDishes = {{.path = "EventLevelRush/UIEventLevelRush", .name = FixedName("dish of the day")}};

}  // namespace Vantrel
