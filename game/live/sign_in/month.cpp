// The calendar of gifts in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kCalendar = {{"HotelUI/Hotel30Bouns", Called("daily gifts")}};

}  // namespace Vantrel
