// Registers the window of the winning streak for the simulated month of tools/month.
// FixedName() is for windows whose name never changes.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kStreak = {{.path = "WinStreak/UIWinStreak", .name = FixedName("winning streak")}};

}  // namespace Vantrel
