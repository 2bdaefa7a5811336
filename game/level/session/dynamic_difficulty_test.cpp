// How hard the levels are for a player who loses much, or nothing.
#include "game/level/session/dynamic_difficulty.h"

#include "game/config/user_groups/user_group_model.h"
#include "game/level/level_test.h"
#include "game/sdk/storage/records/hotel.h"

namespace Vantrel {
namespace {

using enum LevelDifficulty;

class DifficultyTest : public LevelTest {
 protected:
  DifficultyTest() {
    session.IsABTestEnablLevelDifficulty = true;
    UserGroupModel::Instance().Init(1);
    limits = UserGroupModel::Instance().GetDynamicDifficultyConfig();
    session.CurLevelId = kLevel;
  }
  ~DifficultyTest() override { session.IsABTestEnablLevelDifficulty = false; }

  static StorageDynamicDifficulty& Stored() {
    return StorageManager::Instance().GetStorage<StorageHotel>().DynamicDifficultyData();
  }
  // The last ten levels before this one went like that, the oldest first; then its window opens.
  LevelDifficulty After(std::vector<float> factors, LevelDifficulty now, int changedAt = 0, LevelDifficulty before = Normal) {
    auto& won = Stored().LastLevelExpression();
    won.Clear();
    for (std::size_t i = 0; i < factors.size(); ++i) won.Set(kLevel - static_cast<int>(factors.size() - i), factors[i]);
    Stored().SetCurrentDifficulty(static_cast<int>(now));
    Stored().SetLastDifficulty(static_cast<int>(before));
    Stored().SetChangeLevel(changedAt);
    model.CheckDifficult(kLevel);
    return model.GetCurLevelDifficult();
  }
  static std::vector<float> Ten(float factor) { return std::vector(10, factor); }

  ClientMgr& session = ClientMgr::Instance();
  DynamicDifficultyModel& model = DynamicDifficultyModel::Instance();
  const Config::UserGroup::DynamicDifficulty* limits = nullptr;
};

TEST_F(DifficultyTest, MovesAStepWhenTenLevelsWereTooHardOrTooEasy) {
  ASSERT_TRUE(limits);
  const float hard = limits->NormalAdjustDown + 0.1f, easy = limits->NormalAdjustUp - 0.1f;
  EXPECT_EQ(After(Ten(hard), Normal), Easy);
  EXPECT_EQ(Stored().ChangeLevel(), kLevel);
  EXPECT_EQ(Stored().LastDifficulty(), static_cast<int>(Normal));
  EXPECT_EQ(After(Ten(easy), Normal), Hard);
  EXPECT_EQ(After(Ten(limits->NormalAdjustDown), Normal), Normal) << "exactly as hard as is right";
  EXPECT_EQ(After(std::vector(9, hard), Normal), Normal) << "too few to judge by";
  EXPECT_EQ(After(Ten(limits->EasyAdjustDown + 1), Easy), Easy) << "nothing is easier";
  std::vector<float> onceUnlucky = Ten(0);
  onceUnlucky[4] = 50;
  EXPECT_EQ(After(onceUnlucky, Normal), Hard) << "the worst and the best don't count";
}

TEST_F(LevelTest, HowHardTheNextLevelIsIsKnownOnTheMainScreen) {
  ClientMgr::Instance().IsABTestEnablLevelDifficulty = true;
  StorageManager::Instance().GetStorage<StorageHotel>().DynamicDifficultyData().SetCurrentDifficulty(static_cast<int>(Easy));
  EXPECT_EQ(tables.GetLevelDifficult(kLevel), Easy);
  ClientMgr::Instance().IsABTestEnablLevelDifficulty = false;
}

TEST_F(DifficultyTest, WatchesAChangeForFiveLevelsAndMayTakeItBack) {
  const float tooMuch = limits->HardRecoverUpper + 0.1f;
  EXPECT_EQ(After(Ten(tooMuch), Hard, kLevel - 5), Normal);
  EXPECT_EQ(After(Ten(tooMuch), Hard, kLevel - 4), Hard) << "four so far";
  EXPECT_EQ(After(Ten(tooMuch), Hard, kLevel - 6), Hard) << "that was decided one level ago";
  EXPECT_EQ(After(Ten(limits->HardRecoverUpper), Hard, kLevel - 5), Hard);
  EXPECT_EQ(After(Ten(limits->EasyRecoverLower - 0.1f), Easy, kLevel - 5), Normal);
  EXPECT_EQ(After(Ten(limits->HardAdjustDown + 0.1f), Hard, kLevel - 10), Normal) << "long ago: judged like any other time";
}

TEST_F(DifficultyTest, ALevelThatIsLostAgainAndAgainIsEasierUntilItIsWon) {
  EXPECT_EQ(model.GetLevelDifficult(kLevel), Normal);
  GameHelper::AddLevelFailureCount(kLevel, static_cast<int>(limits->FailTimes) - 1);
  EXPECT_EQ(model.GetLevelDifficult(kLevel), Normal);
  GameHelper::AddLevelFailureCount(kLevel, 1);
  EXPECT_EQ(model.GetLevelDifficult(kLevel), Easy);
  EXPECT_EQ(model.GetLevelDifficult(kLevel + 1), Normal);
  EXPECT_EQ(model.GetCurLevelDifficult(), Normal);
  session.IsABTestEnablLevelDifficulty = false;
  EXPECT_EQ(model.GetLevelDifficult(kLevel), Normal) << "not for everybody";
}

TEST_F(DifficultyTest, AWonLevelIsKeptByHowOftenItWasLost) {
  row.DefaultFailTime = 2;
  tables.AllHotelLevelConfigs = Config::Table<Config::HotelLevelConfig>({row});
  After(Ten(0), Normal);
  GameHelper::AddLevelFailureCount(kLevel, 3);
  model.OnPassLevel(kLevel);
  const auto& won = Stored().LastLevelExpression();
  EXPECT_EQ(won.items().size(), 10u);
  EXPECT_FALSE(won.ContainsKey(kLevel - 10)) << "the oldest makes room";
  ASSERT_TRUE(won.Find(kLevel));
  EXPECT_FLOAT_EQ(*won.Find(kLevel), 1.5f);
  row.DefaultCoinCost = 1e6;  // who has upgraded less than others isn't a bad player
  tables.AllHotelLevelConfigs = Config::Table<Config::HotelLevelConfig>({row});
  model.OnPassLevel(kLevel);
  EXPECT_EQ(*won.Find(kLevel), 1);
}

}  // namespace
}  // namespace Vantrel
