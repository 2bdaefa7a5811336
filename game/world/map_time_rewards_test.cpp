#include "game/world/map_time_rewards.h"

#include "game/framework/event_names.h"
#include "game/framework/red_points.h"
#include "game/player/hotel_coin_model.h"
#include "game/player/test_player.h"
#include "game/protocol/profile.pb.h"
#include "game/world/hotel_map_model.h"

namespace Vantrel {
namespace {

// From level 11002 on, hotel 11 earns 60 coins per hour.
constexpr char kMaps[] = R"({
  "worlds": [{"WorldId": 1, "CoinId": 201}],
  "maps": [{"MapId": 11, "WorldId": 1, "idleUnlockLevel": 11002, "idleItem": 201, "idleItemNum": 60, "idleDuration": 3600}]})";

class MapTimeRewardsTest : public PlayerTest {
 protected:
  void SetUp() override {
    PlayerTest::SetUp();
    HotelMapModel::Instance().UnlockMap(11);
  }
  const std::string* Table(const std::string& path) override {
    static const std::string maps = kMaps;
    return path.find("world") != path.npos ? &maps : PlayerTest::Table(path);
  }
  HotelMapTimeReward& reward() { return *MapTimeRewards::Instance().GetMapTimeRewardByMapID(11, 1); }
  void RestartTimers() { MapTimeRewards::Instance().Dispose(); }  // as after a restart of the game
};

TEST_F(MapTimeRewardsTest, TheFirstRewardIsReadyWhenItsLevelIsReached) {
  EXPECT_TRUE(reward().IsLock());
  HotelMapModel::Instance().StorageLevelId(11, 11002);
  Send(EventEnum::HOTEL_LEVEL_PASS, 11002);
  world->Frame(0.1);  // delivers the event
  world->Frame(0.1);
  EXPECT_FALSE(reward().IsLock());
  EXPECT_TRUE(reward().IsTimeOn());
  EXPECT_TRUE(RedPointCenter::Instance().Get("mapreward"));
}

TEST_F(MapTimeRewardsTest, CollectingARewardStartsTheNextOne) {
  HotelMapModel::Instance().StorageLevelId(11, 11002);
  EXPECT_EQ(reward().TimeRemaining(), 3600);
  AdvanceClock(kHour);
  world->Frame(0.1);
  ASSERT_TRUE(reward().IsTimeOn());
  const int coins = HotelCoinModel::Instance().CoinNumber();
  reward().GetReward();
  EXPECT_EQ(HotelCoinModel::Instance().CoinNumber(), coins + 60);
  EXPECT_FALSE(RedPointCenter::Instance().Get("mapreward"));
  EXPECT_EQ(reward().TimeRemainingFormat(), "01:00:00");
}

TEST_F(MapTimeRewardsTest, HotelsEarnWhileTheGameIsClosed) {
  HotelMapModel::Instance().StorageLevelId(11, 11002);
  struct {
    const char* what;
    std::int64_t passes, secondsLeft;
  } cases[] = {
      {"half a second early", kHour - kSecond / 2, 1},
      {"across midnight", 13 * kHour, 0},
      {"the clock was a year ahead", -365 * kDay, 3600},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    SetClock(kNoon);
    reward().GetReward();
    AdvanceClock(c.passes);
    RestartTimers();
    EXPECT_EQ(reward().TimeRemaining(), c.secondsLeft);
  }
}

TEST_F(MapTimeRewardsTest, AFinishedRewardStaysWhenTheClockIsSetBack) {
  HotelMapModel::Instance().StorageLevelId(11, 11002);
  reward().GetReward();
  AdvanceClock(kHour);
  world->Frame(0.1);
  ASSERT_TRUE(reward().IsTimeOn());
  AdvanceClock(-kDay);
  RestartTimers();
  EXPECT_TRUE(reward().IsTimeOn());
}

TEST_F(MapTimeRewardsTest, RewardsAreCollectedInTheProfileThatReplacedTheOldOne) {
  EXPECT_TRUE(reward().IsLock());
  Protocol::Profile server;
  server.set_version(9);
  server.set_json(R"({"StorageHotel":{"maxLevel":11009,"maps":[{"mapId":11,"unlock":true,"levelId":11009,"beginTime":1}]}})");
  const bool usesServerProfile = true;
  StorageManager::Instance().ResolveProfileConflict(server, usesServerProfile);
  MapTimeRewards::Instance().Dispose();  // as when the hotel closes, which happens at once
  ASSERT_TRUE(reward().IsTimeOn());
  reward().GetReward();
  RestartTimers();
  EXPECT_FALSE(reward().IsTimeOn()) << "the new profile has stored when the reward was collected";
}

}  // namespace
}  // namespace Vantrel
