// The gift for a new version in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kNewVersion = {{"HotelUI/NewVersionReward", Called("new version")}};

}  // namespace Vantrel
