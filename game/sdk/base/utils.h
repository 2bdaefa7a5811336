// Small helpers of the services: days, numbers as people read them, ids, chance by weight, links.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Vantrel::Utils {

// ---- time: seconds or milliseconds since 1970 in UTC
std::int64_t TotalSeconds();  // now, to the nearest
std::int64_t TotalMilliseconds();
int GetDayBySeconds(std::int64_t seconds);  // the number of the day
int GetDayInterval(std::int64_t a, std::int64_t b);
bool IsSameDay(std::int64_t a, std::int64_t b);
bool IsToday(std::int64_t milliseconds);
std::int64_t GetTomorrowTimestamp();       // seconds of the next midnight
double Countdown(std::int64_t seconds);    // from now until then
// A moment on the clock on the wall: GetTimeStampDateString(0, "yyyy-MM-dd") is "1970-01-01".
std::string GetTimeStampDateString(std::int64_t milliseconds, std::string_view picture = "yyyy-MM-dd HH:mm:ss");

// ---- texts
std::string FormatNumber(double number);  // "12,346"
std::string FormatMoney(double amount);   // "$12.50"
std::string FormatSize(double bytes);     // "0K", "0.1K", "2.0K", "1.5M"
std::string GetLevelDisplay(int levelId);               // 11003: "3"
std::string PlayerIdToString(std::uint64_t playerId);   // as players see and tell it
std::uint64_t StringToPlayerId(std::string_view text);  // 0 when it is none
std::string GetMD5Hash(std::string_view text);          // in capitals
std::string ConvertJsonString(const std::string& json); // indented
std::string Validate(std::string_view text);            // without control letters and such that aren't seen
std::string RemoveEmoji(std::string_view text);         // for systems that can't show them
bool IsDiskFull(int error);                             // an errno

// What follows the "?" of a link, in its order: "a=1&b" is a: "1", b: "". Nothing is decoded; a key may come twice.
std::vector<std::pair<std::string, std::string>> ParseQueryString(std::string_view link);

// ---- chance
int RandomByWeight(std::span<const int> weights);                    // an index; 0 when there is no weight
int RandomByWeight(const engine::OrderedMap<int, int>& weightById);  // an id
std::vector<int> GetRandomList(int begin, int end);                  // all from begin to end, in any order

}  // namespace Vantrel::Utils
