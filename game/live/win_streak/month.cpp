// Levels won in a row in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kStreak = {{"WinStreak/UIWinStreak", Called("winning streak")}};

}  // namespace Vantrel
