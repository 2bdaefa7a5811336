#include "tools/month/month.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "engine/base/log.h"

namespace Vantrel {
namespace {

constexpr std::int64_t kDay = 24 * 3600 * 1000;
constexpr int kMonth = 30, kFortnight = 14;

// A month with what goes wrong on some days.
static std::vector<MonthDay> Play(int until, const std::function<void(Month&, int day)>& trouble = [](auto&, int) {}) {
  engine::LogCapture log;
  Month month({});
  std::vector<MonthDay> days;
  for (int day = 1; day <= until; ++day) {
    trouble(month, day);
    days.push_back(month.Play(day));
    EXPECT_FALSE(days.back().isStuck) << "day " << day;
  }
  return days;
}
static bool HasOpened(const MonthDay& day, const char* name) { return std::count(day.opened.begin(), day.opened.end(), name) == 1; }

TEST(MonthTest, ItIsAsThePlanSays) {
  const std::vector<MonthDay> days = Play(kMonth);
  // What each day gives, and what is new on it: the design's calendar.
  const std::map<int, const char*> lines = {
      {1, "1,daily gifts,300 coins,"},
      {2, "2,daily gifts,30 min energy,"},
      {7, "7,daily gifts,15 diamonds,"},
      {8, "8,daily gifts,10 diamonds; 60 min energy; 1 double coins,"},
      {13, "13,daily gifts; news: postcard,1 magic wand,"},
      {21, "21,daily gifts; news: feature,15 diamonds,"},
      {23, "23,daily gifts; news: map,30 min energy,"},
      {30, "30,daily gifts,40 diamonds; 60 min double coins for an hour; 3 second chance; 30 min energy,"},
  };
  for (const auto& [day, line] : lines) EXPECT_EQ(LineOf(day, days[static_cast<std::size_t>(day) - 1]), line);
}

TEST(MonthTest, WhateverGoesWrongNothingIsLost) {
  const std::vector<MonthDay> usual = Play(kFortnight);
  struct Case {
    const char* name;
    std::function<void(Month&, int)> trouble;
  } cases[] = {{"no network every third day", [](Month& month, int day) { month.isOffline = day % 3 == 0; }},
               {"killed while presents fly", [](Month& month, int) { month.isKilled = true; }},
               {"in Tokyo", [](Month&, int) { setenv("TZ", "Asia/Tokyo", 1), tzset(); }}};
  for (const Case& c : cases) {
    const std::vector<MonthDay> days = Play(kFortnight, c.trouble);
    for (std::size_t day = 0; day < days.size(); ++day) EXPECT_EQ(days[day].owned, usual[day].owned) << c.name << ", day " << day + 1;
  }
  unsetenv("TZ"), tzset();
}

TEST(MonthTest, AWrongClockLocksNobodyOut) {
  for (std::int64_t off : {-5 * kDay, 365 * kDay}) {
    const std::vector<MonthDay> days =
        Play(kFortnight, [=](Month& month, int day) { month.clockIsAhead = day == 9 || day == 10 ? off : 0; });
    for (int day = 1; day <= kFortnight; ++day)
      EXPECT_TRUE(HasOpened(days[static_cast<std::size_t>(day) - 1], "daily gifts")) << "day " << day << ", off by " << off / kDay;
  }
}

}  // namespace
}  // namespace Vantrel
