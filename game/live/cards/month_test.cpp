// What must happen on these days of a simulated month. tools/month/month_test.cpp checks the plan.
#include "tools/month/test_month.h"

namespace Vantrel {

static const PlannedDays kCards = {
    {.day = 6, .opened = {"cards"}},
    {.day = 6, .opened = {"cards"}, .bought = {"1001"}, .player = "paying"},
};

}  // namespace Vantrel
