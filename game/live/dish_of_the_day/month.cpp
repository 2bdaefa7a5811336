// The dish of the day in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kDishes = {{"EventLevelRush/UIEventLevelRush", Called("dish of the day")}};

}  // namespace Vantrel
