#include "tools/month/test_month.h"

namespace Vantrel {

static const PlannedDays kPig = {
    {.day = 8, .opened = {"piggy bank"}},
    {.day = 10, .opened = {"piggy bank"}},
    {.day = 8, .opened = {"piggy bank"}, .player = "paying"},
    {.day = 10, .opened = {"piggy bank"}, .bought = {"601"}, .player = "paying"},
    {.day = 13, .bought = {"602"}, .player = "paying"},
};

}  // namespace Vantrel
