// The first hour of a new player, from the launch to the map of all hotels. A picture of each step lies in pictures/first_hour.
#include <set>

#include "game/app/played_game.h"
#include "game/config/hotel_config_manager.h"
#include "game/guide/follow.h"
#include "game/guide/world_guide.h"
#include "game/level/hotel.h"
#include "game/level/session/level_session.h"
#include "game/player/hotel_coin_model.h"
#include "game/player/hotel_energy_model.h"
#include "game/session/client_mgr.h"
#include "game/world/hotel_upgrade_model.h"
#include "tools/first_hour/newcomer.h"

namespace Vantrel {
namespace {

class FirstHourTest : public PlayedGameTest {
 protected:
  FirstHourTest() { HotelGameGuideManager::OpenGuide = true; }
  // Until nothing was pointed at for some seconds, or it is enough.
  void Follow(const std::string& name, const std::function<bool()>& isEnough) {
    int taps = 0;
    for (int idle = 0; idle < 90 && taps < 60 && !isEnough();) {
      Wait(0.9);
      if (ShownVeil()) TakePicture(Cat(name, taps < 10 ? "_0" : "_", taps), "first_hour");
      if (FollowGuide()) ++taps, idle = 0;
      else ++idle;
    }
  }
};

TEST_F(FirstHourTest, TheGuidesLeadFromTheLaunchIntoTheFirstLevel) {
  for (auto [language, width, height] : {std::tuple{"en", 1920, 1080}, {"ru", 2400, 1080}, {"th", 1024, 768}}) {
    SCOPED_TRACE(language);
    fs::remove_all(data);
    Play(
        [&] {
          Agree();
          UntilHotel();
          Follow("lobby", [] { return ClientMgr::Instance().IsInTheGame; });
          EXPECT_TRUE(ClientMgr::Instance().IsInTheGame);
          EXPECT_TRUE(HotelWorldGuideManager::Instance().IsFinished(HotelWorldGuideStepEnum::FirstEnterGame));
          bool began = false;
          Follow("level", [&] {
            const bool runs = HotelGameGuideManager::Instance().IsRunning();
            began |= runs;
            return began && !runs;
          });
          EXPECT_TRUE(began && !HotelGameGuideManager::Instance().IsRunning()) << "the first guest was served";
        },
        {.width = width, .height = height}, language);
  }
}

// Somebody who taps beside what is pointed at, presses back, and closes the game in between.
TEST_F(FirstHourTest, WhoTapsElsewhereAndLeavesGetsThereToo) {
  Play(Agree);
  for (int leavesAfter : {1, 3, 6, 9}) {
    SCOPED_TRACE(leavesAfter);
    Play([=] {
      UntilHotel();
      for (int taps = 0; taps < leavesAfter; ++taps) {
        Wait(0.5);
        TapAt({40, 300});
        PressBack();
        FollowGuide();
      }
    });
  }
  Play([&] {
    UntilHotel();
    Follow("again", [] { return ClientMgr::Instance().IsInTheGame; });
    EXPECT_TRUE(ClientMgr::Instance().IsInTheGame || HotelWorldGuideManager::Instance().IsFinished(HotelWorldGuideStepEnum::FirstEnterGame));
  });
}

class WholeHourTest : public FirstHourTest {
 protected:
  static constexpr int kLast = 11013;  // by then the map has been explained
  static int Level() { return ClientMgr::Instance().CurLevelId; }
  static bool IsAtEnd() { return Level() >= kLast && !ClientMgr::Instance().IsInTheGame && !ShownVeil(); }

  // What the player owns: coins, and those that upgrades have cost.
  static int Wealth() {
    int coins = HotelCoinModel::Instance().CoinNumber();
    for (const HotelUpgradeItem* item : TheHotel().upgrades->GetAllItems())
      for (const Config::HotelUpgradeConfig& row : Config::HotelConfigManager::Instance().HotelUpgradeConfigs)
        if (row.ItemId == item->Id() && row.Level < item->Level() + item->IsDelivering()) coins += row.Coins;
    return coins;
  }

  // Until he has had enough. No lesson that was learnt comes again, and there is always something to do.
  void PlayUntil(Newcomer& newcomer, const std::function<bool()>& isEnough) {
    EventListeners events;
    events.Add(EventEnum::HOTEL_GAMEGUIDE_START, [&](int group) {
      EXPECT_FALSE(learnt_.contains(group)) << "lesson " << group << " comes again";
      learning_.insert(group);
    });
    events.Add(EventEnum::HOTEL_LEVEL_PASS, [&](int) { learnt_.merge(learning_); });
    while (!isEnough() && !newcomer.IsStuck() && !HasFailure()) {
      HotelEnergyModel::Instance().AddEnergy(HotelEnergyModel::Instance().IsEnergyEmpty() ? 1 : 0);
      newcomer.Play();
    }
    if (newcomer.IsStuck()) TakePicture("stuck", "first_hour");
    EXPECT_FALSE(newcomer.IsStuck()) << "stuck at " << newcomer.Sees() << ", level " << Level();
  }

 private:
  std::set<int> learning_, learnt_;  // groups of lessons in levels
};

TEST_F(WholeHourTest, ThereIsAlwaysSomethingToTapNext) {
  int pictures = 0;
  Newcomer newcomer;
  newcomer.looks = [&](auto&) {
    TakePicture(Cat("hour_", pictures < 10 ? "00" : pictures < 100 ? "0" : "", pictures, "_level", Level() % 1000), "first_hour");
    ++pictures;
  };
  Play(
      [&] {
        Agree();
        UntilHotel();
        PlayUntil(newcomer, IsAtEnd);
        for (auto step : {HotelWorldGuideStepEnum::FirstEnterGame, HotelWorldGuideStepEnum::Upgrade1, HotelWorldGuideStepEnum::Upgrade2,
                          HotelWorldGuideStepEnum::Booster601, HotelWorldGuideStepEnum::Booster604, HotelWorldGuideStepEnum::OfflineReward})
          EXPECT_TRUE(HotelWorldGuideManager::Instance().IsFinished(step)) << NameOf(step);
      },
      {.width = 1280, .height = 720});
}

// He closes the game or presses back again and again, at another place each time.
TEST_F(WholeHourTest, WhoLeavesAgainAndAgainLosesNothingAndGetsThereToo) {
  bool isThere = false;
  int wealth = -1, sights = 0;
  std::set<int> finished;  // guides between the levels
  Play(Agree);
  for (int visit = 0; visit < 40 && !isThere && !HasFailure(); ++visit) {
    Play([&] {
      UntilHotel();
      if (wealth >= 0) EXPECT_EQ(Wealth(), wealth) << "visit " << visit;
      const auto isFinished = [](int step) { return HotelWorldGuideManager::Instance().IsFinished(static_cast<HotelWorldGuideStepEnum>(step)); };
      for (int step : finished) EXPECT_TRUE(isFinished(step)) << "guide " << step << " would come again";
      Newcomer newcomer;
      int seen = 0;
      newcomer.looks = [&](auto&) {
        ++seen;
        if (++sights % 4 == 0) PressBack();
      };
      PlayUntil(newcomer, [&] { return seen > 3 + visit || (isThere = Level() >= 11005 && !ClientMgr::Instance().IsInTheGame); });
      wealth = Wealth();
      for (int step = 1; step <= static_cast<int>(HotelWorldGuideStepEnum::PassMap7); ++step)
        if (isFinished(step)) finished.insert(step);
    });
  }
  EXPECT_TRUE(isThere);
  EXPECT_TRUE(finished.contains(static_cast<int>(HotelWorldGuideStepEnum::Upgrade2)));
}

}  // namespace
}  // namespace Vantrel
