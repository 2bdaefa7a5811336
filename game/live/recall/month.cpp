// Registers the windows of the welcome-back event for the simulated month of tools/month.
// FixedName() returns the name that the simulation's record gives a window.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kRecall = {
    {.path = "EventRecall/UIRecallLogin", .name = FixedName("welcome back")},
    {.path = "EventRecall/UIRecallTask", .name = FixedName("welcome back: task")},
    {.path = "EventRecall/UIRecallBundle", .name = FixedName("welcome back: suitcase"), .buyButton = "Root/Button"},
};

}  // namespace Vantrel
