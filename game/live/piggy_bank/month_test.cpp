// What must happen on these days of a simulated month. tools/month/month_test.cpp checks the plan.
#include "tools/month/test_month.h"

namespace Vantrel {

// 601 and 602 are the shop items of the first two banks.
static const PlannedDays kPig = {
    {.day = 8, .opened = {"piggy bank"}},
    {.day = 10, .opened = {"piggy bank"}},
    {.day = 8, .opened = {"piggy bank"}, .player = "paying"},
    {.day = 10, .opened = {"piggy bank"}, .bought = {"601"}, .player = "paying"},
    {.day = 13, .bought = {"602"}, .player = "paying"},
};

}  // namespace Vantrel
