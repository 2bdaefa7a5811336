#include "game/framework/time_text.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "game/framework/neighbours.h"

namespace Vantrel {
using namespace engine;

constexpr std::int64_t kDay = 86400;

static std::string Unit(const char* term) { return TheNeighbours().localise(term); }

namespace CommonUtils {

std::string FormatLongToTimeStr(std::int64_t milliseconds, bool full) {
  std::int64_t s = std::max<std::int64_t>(0, milliseconds) / 1000;
  std::int64_t d = s / kDay, h = s / 3600 % 24, m = s / 60 % 60;
  if (d == 0) return Format("{0:D2}:{1:D2}:{2:D2}", h, m, s % 60);
  std::string day = Unit("&key.UI_common_time_d");
  if (full) return Format("{0}{1} {2:D2}:{3:D2}", d, day, h, m);
  if (h == 0 && m >= 30) h = 1;  // half an hour counts as one
  return h ? Format("{0}{1} {2}{3}", d, day, h, Unit("&key.UI_common_time_h")) : Format("{0}{1}", d, day);
}

std::string GetInfinityEnergyNumText(std::int64_t seconds) {
  if (seconds < 60) return Format("{0}s", seconds);
  bool minutes = seconds < 3600;
  return Format("{0:0.##}{1}", static_cast<float>(seconds) / (minutes ? 60 : 3600),
                Unit(minutes ? "&key.UI_common_time_m" : "&key.UI_common_time_h"));
}

std::string ConvertDateNumber(int number) { return (number <= 9 ? "0" : "") + std::to_string(number); }

std::int64_t GetTimeStamp() {
  std::int64_t now = Time().UtcMillis();
  return now + ZoneOffset(now) - ZoneOffset(0);
}

}  // namespace CommonUtils

namespace TimeUtils {

std::string GetTimeString(int seconds, bool isShort) {
  if (seconds >= kDay)
    return Format(isShort ? "{0}d" : "{0}d{1:d2}h", seconds / static_cast<int>(kDay), seconds % static_cast<int>(kDay) / 3600);
  if (seconds >= 3600) return Format(isShort ? "{0}h" : "{0}h{1:d2}m", seconds / 3600, seconds % 3600 / 60);
  return Format(isShort ? "{0}m" : "{0}m{1:d2}s", seconds / 60, seconds % 60);
}
std::int64_t GetTimeStampMilliseconds() { return CommonUtils::GetTimeStamp(); }
std::int64_t GetTimeStamp() { return GetTimeStampMilliseconds() / 1000; }
std::string GetDateByTimeStamp(std::int64_t milliseconds) { return FormatDate("yyyy-MM-dd  HH:mm:ss", LocalDate(milliseconds)); }

}  // namespace TimeUtils

namespace TimeSpanExtensions {

std::string GetTimeStringByHourMinSec(std::int64_t seconds) {
  std::int64_t s = std::max<std::int64_t>(0, seconds);
  return Format("{0:D2}:{1:D2}:{2:D2}", s / 3600, s / 60 % 60, s % 60);
}
std::string GetTimeStringBy_DHMS(std::int64_t seconds) {
  std::int64_t s = std::max<std::int64_t>(0, seconds);
  return Format("{0}D:{1:D2}:{2:D2}:{3:D2}", s / kDay, s / 3600 % 24, s / 60 % 60, s % 60);
}
std::string GetDateTimeString(std::int64_t seconds) { return FormatDate("yyyy/M/d HH:mm:ss", UtcDate(seconds * 1000)); }

}  // namespace TimeSpanExtensions

namespace PelmUtils {

std::string displayTimeStr(int seconds) {
  int d = seconds / static_cast<int>(kDay), h = seconds / 3600 % 24, m = seconds / 60 % 60;
  if (d) return h ? Format("{0}d {1:d2}h", d, h) : Format("{0}d", d);
  return seconds < 3600 ? Format("{0:d2}:{1:d2}", m, seconds % 60) : Format("{0:d2}:{1:d2}:{2:d2}", h, m, seconds % 60);
}

std::string CountDown(std::int64_t end, bool& ended, const std::string& finishText, bool local) {
  std::int64_t remaining = end - ServerTimeSecond(local);
  ended = remaining < 1;
  return ended ? finishText : displayTimeStr(static_cast<int>(std::min<std::int64_t>(remaining, INT32_MAX)));
}
std::int64_t ServerTimeSecond(bool local) { return CurrentTimeMillis(local) / 1000; }
std::int64_t CurrentTimeMillis(bool local) { return local ? Time().UtcMillis() : TheNeighbours().serverTime(); }

static bool SameDate(const DateTime& a, const DateTime& b) { return a.year == b.year && a.month == b.month && a.day == b.day; }
bool IsSameDayWithToday(std::int64_t milliseconds) { return SameDate(LocalDate(milliseconds), LocalDate(Time().UtcMillis())); }
bool IsSameDay(std::int64_t first, std::int64_t second) { return SameDate(UtcDate(first), UtcDate(second)); }

}  // namespace PelmUtils

}  // namespace Vantrel
