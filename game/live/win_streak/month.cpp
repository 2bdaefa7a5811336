// Registers the window of the winning streak for the simulated month of tools/month.
// FixedName() returns the name that the simulation's record gives a window.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kStreak = {{.path = "WinStreak/UIWinStreak", .name = FixedName("winning streak")}};

}  // namespace Vantrel
