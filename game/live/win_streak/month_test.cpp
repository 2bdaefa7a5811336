#include "tools/month/test_month.h"

namespace Vantrel {

static const PlannedDays kStreak = {{.day = 13, .opened = {"winning streak"}}};

}  // namespace Vantrel
