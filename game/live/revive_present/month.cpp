// The pinwheel in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kPinwheel = {{"HotelUI/RevivePresentUI", Called("pinwheel")}};

}  // namespace Vantrel
