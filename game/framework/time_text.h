// Times as texts, for players and for tables, and times of day.
//
// Three clocks: the device's in UTC (Time().UtcMillis()), the server's, and the "local stamp": the time on the wall now less
// that of 1970, which is off by an hour while summer time is on. Some records have always been kept in local stamps.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/date.h"

namespace Vantrel {

namespace CommonUtils {
// What is left of an event, from milliseconds: "05:07:09"; from a day on "3d 5h", or in full "3d 05:07".
std::string FormatLongToTimeStr(std::int64_t milliseconds, bool full);
std::string GetInfinityEnergyNumText(std::int64_t seconds);  // "45s", "1.5m", "2h"
std::string ConvertDateNumber(int number);          // "07"
std::int64_t GetTimeStamp();                        // the local stamp in milliseconds
}  // namespace CommonUtils

namespace TimeUtils {
std::string GetTimeString(int seconds, bool isShort);  // "2d05h", "5h07m", "7m09s"; short: "2d", "5h", "7m"
std::int64_t GetTimeStampMilliseconds();               // the local stamp
std::int64_t GetTimeStamp();                           // the same in seconds
std::string GetDateByTimeStamp(std::int64_t milliseconds);  // "2024-03-05  15:04:09", local
}  // namespace TimeUtils

namespace TimeSpanExtensions {
std::string GetTimeStringByHourMinSec(std::int64_t seconds);  // "25:01:01"
std::string GetTimeStringBy_DHMS(std::int64_t seconds);       // "1D:01:01:01"
std::string GetDateTimeString(std::int64_t seconds);          // since 1970: "2024/3/5 07:08:09" in UTC
}  // namespace TimeSpanExtensions

namespace PelmUtils {
std::string displayTimeStr(int seconds);  // "07:09", "05:07:09", "2d", "2d 05h"
// What is left until a moment in seconds since 1970, by the server's clock or the device's own; the finish text when it is over.
std::string CountDown(std::int64_t end, bool& ended, const std::string& finishText = "00:00", bool local = false);
std::int64_t ServerTimeSecond(bool local);
std::int64_t CurrentTimeMillis(bool local);
bool IsSameDayWithToday(std::int64_t milliseconds);  // on the player's own calendar
bool IsSameDay(std::int64_t first, std::int64_t second);  // in UTC
}  // namespace PelmUtils

}  // namespace Vantrel
