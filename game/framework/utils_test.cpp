#include <gtest/gtest.h>

#include <climits>
#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/framework/my_help.h"
#include "game/framework/neighbours.h"
#include "game/framework/random_picks.h"
#include "game/framework/text_utils.h"
#include "game/framework/time_text.h"

namespace Vantrel {
namespace {

class TimeTextTest : public testing::Test {
 protected:
  void SetUp() override {
    Time() = Clock();
    TheNeighbours().localise = [](const std::string& term) { return term.substr(term.size() - 1); };
  }
  void TearDown() override {
    TheNeighbours() = {};
    setenv("TZ", "", 1);
    tzset();
    Time() = Clock();
  }
};

TEST_F(TimeTextTest, WhatIsLeftReadsAsPeopleSayIt) {
  constexpr std::int64_t kDay = 86400000, kMinute = 60000;
  struct Case {
    std::int64_t ms;
    const char *brief, *full;
  };
  for (auto [ms, brief, full] :
       {Case{-5000, "00:00:00", "00:00:00"}, Case{999, "00:00:00", "00:00:00"}, Case{18429000, "05:07:09", "05:07:09"},
        Case{kDay, "1d", "1d 00:00"}, Case{kDay + 45 * kMinute, "1d 1h", "1d 00:45"}, Case{kDay + 29 * kMinute, "1d", "1d 00:29"},
        Case{3 * kDay + 307 * kMinute, "3d 5h", "3d 05:07"}}) {
    EXPECT_EQ(CommonUtils::FormatLongToTimeStr(ms, false), brief);
    EXPECT_EQ(CommonUtils::FormatLongToTimeStr(ms, true), full);
  }
  EXPECT_EQ(CommonUtils::GetInfinityEnergyNumText(59) + CommonUtils::GetInfinityEnergyNumText(90) +
                CommonUtils::GetInfinityEnergyNumText(3599) + CommonUtils::GetInfinityEnergyNumText(5400),
            "59s1.5m59.98m1.5h");
  EXPECT_EQ(TimeUtils::GetTimeString(3600, false) + " " + TimeUtils::GetTimeString(86399, true) + " " +
                TimeUtils::GetTimeString(86400, false),
            "1h00m 23h 1d00h");
  EXPECT_EQ(PelmUtils::displayTimeStr(59) + " " + PelmUtils::displayTimeStr(86400) + " " + PelmUtils::displayTimeStr(90000),
            "00:59 1d 1d 01h");
  EXPECT_EQ(TimeSpanExtensions::GetTimeStringByHourMinSec(90061) + " " + TimeSpanExtensions::GetTimeStringBy_DHMS(90061),
            "25:01:01 1D:01:01:01");
  EXPECT_EQ(TimeSpanExtensions::GetDateTimeString(1709622489), "2024/3/5 07:08:09");
}

TEST_F(TimeTextTest, CountDownsFollowTheirClock) {
  Time().SetUtc(1000000);
  TheNeighbours().serverTime = [] { return std::int64_t{2000000}; };
  bool ended = false;
  EXPECT_EQ(PelmUtils::CountDown(2061, ended), "01:01");
  EXPECT_FALSE(ended);
  EXPECT_EQ(PelmUtils::CountDown(1999, ended, "over"), "over");
  EXPECT_TRUE(ended);
  EXPECT_EQ(PelmUtils::CountDown(1061, ended, "over", true), "01:01");
}

// In summer London is an hour ahead, and was so all of 1970; Berlin wasn't.
TEST_F(TimeTextTest, TheLocalStampIsOffByTheChangeSince1970) {
  struct Case {
    const char* zone;
    std::int64_t now, off;
  };
  for (auto [zone, now, off] :
       {Case{"Europe/London", 1720000000000, 0}, Case{"Europe/London", 1705000000000, -3600000},
        Case{"Europe/Berlin", 1720000000000, 3600000}, Case{"Europe/Berlin", 1705000000000, 0}, Case{"UTC", 1720000000000, 0}}) {
    setenv("TZ", zone, 1);
    tzset();
    Time().SetUtc(now);
    EXPECT_EQ(CommonUtils::GetTimeStamp() - now, off) << zone << " " << now;
  }
}

TEST(TextUtils, ReadsValuesAndStatesWhatItGivesOtherwise) {
  LogCapture log;
  EXPECT_EQ(StringUtils::StringToVector3("1, 2.5,-3"), Vec3(1, 2.5f, -3));
  EXPECT_EQ(StringUtils::StringToVector3("1,2"), Vec3());
  EXPECT_EQ(StringUtils::StringToIntList("4,x,6"), (std::vector<int>{4, 0, 6}));
  Vec3 position, turn;
  float view;
  EXPECT_TRUE(StringUtils::ParsePosAndRot("1,2,3;0,90,0;40", position, turn, view));
  EXPECT_EQ(turn.y, 90);
  EXPECT_FALSE(StringUtils::ParsePosAndRot("1,2,3;0,90,0", position, turn, view));
  EXPECT_EQ(position, Vec3(1, 1, 1));
  EXPECT_EQ(view, 55);
  EXPECT_EQ(CommonUtils::HexToColor("FF80"), (Colour{1, 128 / 255.0f, 0, 1}));
  EXPECT_THROW(CommonUtils::HexToColor("xyz"), std::invalid_argument);
  EXPECT_EQ(StringUtils::UPPER_UNDERLINE_2_UpperCamelCase("HOTEL__LEVEL_PASS"), "HotelLevelPass");
  EXPECT_EQ(Sha1::HashEx("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Sha1::Hash("abc"), "qZk+NkcGgWq6PiVxeFDCbJzQ2J0=");
}

TEST(TextUtils, AddressesOfPeople) {
  for (const char* right :
       {"a@bc.de", " anna.b-c_d@mail.example.com ", "1@22.info", "a@b-c.de", "jos\u00e9e@m\u00fcller.de", "a_b@c_d.de"})
    EXPECT_TRUE(CommonUtils::IsEmail(right)) << right;
  for (const char* wrong : {"", "a", "@b.de", "a@b.de", "a.@bc.de", "a@bc", "a@bc.d", "a@bc.d3", "a@bc..de", "a b@bc.de",
                            "a@@bc.de", "a@bc.abcdefghij", "a\u263ab@cd.de", "a\xffz@bc.de"})
    EXPECT_FALSE(CommonUtils::IsEmail(wrong)) << wrong;
  EXPECT_FALSE(CommonUtils::IsEmail(std::string(100000, 'a')));
}

TEST(RandomPicks, AreAsLikelyAsTheirWeights) {
  Chance() = Random(5);
  int counts[4] = {};
  for (int i = 0; i < 40000; ++i) ++counts[CommonUtils::RandomSelectIndex(std::vector{3, 0, 1})];
  EXPECT_EQ(counts[1], 0);
  EXPECT_NEAR(counts[0], 30000, 400);
  EXPECT_EQ(CommonUtils::RandomSelectIndex(std::vector{0, 0}), -1);
  int large = 0;  // together they are more than an int holds
  for (int i = 0; i < 1000; ++i) large += CommonUtils::RandomSelectIndex(std::vector{INT_MAX, INT_MAX});
  EXPECT_NEAR(large, 500, 100);
  EXPECT_EQ(CommonUtils::RandomSelectIndex({}), -1);
  int pairs[3][3] = {};
  for (int i = 0; i < 6000; ++i) {
    auto drawn = CommonUtils::GenerateRandom(2, 0, 3);
    ASSERT_NE(drawn[0], drawn[1]);
    ++pairs[std::min(drawn[0], drawn[1])][std::max(drawn[0], drawn[1])];
  }
  for (int count : {pairs[0][1], pairs[0][2], pairs[1][2]}) EXPECT_NEAR(count, 2000, 150);
  EXPECT_THROW(CommonUtils::GenerateRandom(3, 1, 3), std::out_of_range);

  int chosen[2] = {};
  auto weight = [](int w) { return w; };
  for (int i = 0; i < 7000; ++i) ++chosen[WeightedSelectionIndex(std::vector{2, 5}, 0, weight)];
  EXPECT_NEAR(chosen[0], 2000, 150);
  int fractions = 0;
  std::vector parts{0.25f, 0.0f, 0.75f};
  for (int i = 0; i < 4000; ++i) fractions += WeightedSelection(parts, 0.0f, [](float w) { return w; }) == 0.25f;
  EXPECT_NEAR(fractions, 1000, 120);
  EXPECT_THROW(for (int i = 0; i < 100; ++i) WeightedSelectionIndex(std::vector{2, 5}, 9, weight), std::invalid_argument);
}

TEST(MyHelp, AnglesAndTimes) {
  EXPECT_FLOAT_EQ(myHelp::GetAngle({}, {0, 0, -1}), 180);
  EXPECT_FLOAT_EQ(myHelp::GetAngle({}, {1, 0, 1}), 45);
  EXPECT_FLOAT_EQ(myHelp::GetAngle({}, {-1, 0, 1}), 135);
  EXPECT_FLOAT_EQ(myHelp::GetAngleY({}, {1, 0, -1}), 135);
  EXPECT_FLOAT_EQ(myHelp::GetAngleY({}, {-1, 0, 1}), 315);
  EXPECT_FLOAT_EQ(myHelp::angleAB({}, {-1, 0, 0}), 4.712389f);
  EXPECT_EQ(myHelp::SplitString("map_11_room", 1), "11");
  EXPECT_THROW(myHelp::SplitString("map_11", 2), std::out_of_range);
  engine::OrderedMap<int, char> names{{1, 'a'}, {2, 'b'}, {3, 'a'}};
  EXPECT_EQ(DictionaryExtensions::FindKeyByValue(names, 'a'), 3);
  EXPECT_TRUE(DictionaryExtensions::RemoveByValue(names, 'a'));
  EXPECT_EQ(DictionaryExtensions::FindKeyByValue(names, 'a'), 1);
  EXPECT_FALSE(DictionaryExtensions::RemoveByValue(names, 'c'));
  EXPECT_EQ(myHelp::ClearRepetition(std::vector{3, 1, 3, 2, 1}), (std::vector{3, 1, 2}));
  EXPECT_EQ(myHelp::TimeSpanToString(45) + myHelp::TimeSpanToString(420) + myHelp::TimeSpanToString(90420), "00:0000:0725:07");
}

}  // namespace
}  // namespace Vantrel
