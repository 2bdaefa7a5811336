// What must happen on these days of a simulated month. tools/month/month_test.cpp checks the plan.
// The event runs from day 5 to day 11.
#include "tools/month/test_month.h"

namespace Vantrel {

static const PlannedDays kDishes = {{.day = 5, .opened = {"dish of the day"}}, {.day = 8, .opened = {"dish of the day"}}};

}  // namespace Vantrel
