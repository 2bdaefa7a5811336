// What time it is. There are three clocks: the device's in UTC (Time().UtcMillis()), the server's, and the "local stamp": the time
// on the wall now less that of 1970, which is off by an hour while summer time is on. Some records have always been kept in that.
#pragma once

#include <cstdint>

namespace Vantrel {

std::int64_t CurrentTimeMillis(bool local);  // since 1970: the server's clock, or the device's own
std::int64_t ServerTimeSecond(bool local);
std::int64_t LocalStampMillis();
bool IsSameDayWithToday(std::int64_t milliseconds);  // on the player's own calendar

}  // namespace Vantrel
