// What must happen on these days of a simulated month. tools/month/month_test.cpp checks the plan.
#include "tools/month/test_month.h"

namespace Vantrel {

static const PlannedDays kStreak = {{.day = 13, .opened = {"winning streak"}}};

}  // namespace Vantrel
