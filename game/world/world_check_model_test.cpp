#include "game/world/world_check_model.h"

#include <set>

#include "game/player/test_player.h"
#include "game/session/client_mgr.h"
#include "game/world/due_windows.h"

namespace Vantrel {
namespace {

class WorldCheckModelTest : public PlayerTest {
 protected:
  using Check = WorldCheckModel::Check;
  using Names = std::vector<std::string>;

  void SetUp() override {
    PlayerTest::SetUp();
    RegisterWindow(Check::PiggyBankCheck, "piggy bank");
    RegisterWindow(Check::LevelRewardCheck, "chest");
    RegisterWindow(Check::CheckRateUs, "rating");
    registrations += WorldCheckModel::blockTaps.Register([this](bool blocked) { areTapsBlocked = blocked; });
    registrations += WorldCheckModel::isMainScreenClear.Register([this] { return isMainScreenClear; });
  }
  void RegisterWindow(Check check, const std::string& name) {  // the window opens once if its name is in `due`
    registrations += WorldCheckModel::DueWindows().Register(check, [this, name] {
      if (!due.erase(name)) return false;
      opened.push_back(name);
      return true;
    });
  }
  void Run(double seconds = 1.2) {
    for (; seconds > 0.05; seconds -= 0.1) world->Frame(0.1);
  }
  void CloseWindow() {
    chain().ContinueCheck();
    Run();
  }
  WorldCheckModel& chain() { return WorldCheckModel::Instance(); }

  Registrations registrations;
  std::set<std::string> due;
  Names opened;
  bool areTapsBlocked = false, isMainScreenClear = true;
};

TEST_F(WorldCheckModelTest, DueWindowsOpenOneAfterAnotherInOrder) {
  due = {"rating", "chest", "piggy bank"};
  chain().RestartCheck();
  Run();
  EXPECT_EQ(opened, Names{"piggy bank"});
  CloseWindow();
  EXPECT_EQ(opened, (Names{"piggy bank", "chest"}));
  CloseWindow();
  EXPECT_EQ(opened, (Names{"piggy bank", "chest", "rating"}));
}

TEST_F(WorldCheckModelTest, OtherWindowsAndTapsWaitForTheEndOfTheChain) {
  chain().RestartCheck();
  Run(0.1);
  EXPECT_TRUE(areTapsBlocked);
  EXPECT_FALSE(chain().CanOpenWindow());
  Run();
  EXPECT_FALSE(areTapsBlocked);
  EXPECT_TRUE(chain().CanOpenWindow()) << "a mail may open now";
  isMainScreenClear = false;  // the mail has opened
  EXPECT_FALSE(chain().CanOpenWindow()) << "a gift code that is due in the same frame waits";
}

TEST_F(WorldCheckModelTest, RestartingTwiceOpensOnlyOneWindow) {
  due = {"piggy bank", "chest"};
  chain().RestartCheck();
  chain().RestartCheck();
  Run();
  EXPECT_EQ(opened, Names{"piggy bank"});
}

TEST_F(WorldCheckModelTest, WindowsOfANewDayOpenIfTheMainScreenStaysOpen) {
  chain().RestartCheck();
  Run();
  due = {"chest"};
  Run();
  EXPECT_EQ(opened, Names());
  AdvanceClock(kDay);
  Run();
  EXPECT_EQ(opened, Names{"chest"});
}

TEST_F(WorldCheckModelTest, AFailedCheckDoesNotStopTheChain) {
  registrations +=
      WorldCheckModel::DueWindows().Register(Check::NewVersionReward, []() -> bool { throw std::runtime_error("no row"); });
  due = {"piggy bank"};
  LogCapture log;
  chain().RestartCheck();
  Run();
  EXPECT_EQ(opened, Names{"piggy bank"});
  EXPECT_TRUE(log.Has("no row"));
}

TEST_F(WorldCheckModelTest, ACheckThatContinuesTheChainItselfSkipsNoWindow) {
  registrations += WorldCheckModel::DueWindows().Register(Check::CheckChristmas, [this] {  // after the piggy bank
    chain().ContinueCheck();
    return false;
  });
  due = {"piggy bank", "chest", "rating"};
  chain().RestartCheck();
  Run();
  CloseWindow();
  EXPECT_EQ(opened, (Names{"piggy bank", "chest"}));
}

TEST_F(WorldCheckModelTest, WaitsDuringLevelsAndGuides) {
  bool isGuideRunning = false;
  registrations += WorldCheckModel::isGuideRunning.Register([&] { return isGuideRunning; });
  for (bool* isBusy : {&ClientMgr::Instance().IsInTheGame, &isGuideRunning}) {
    due = {"piggy bank"};
    opened.clear();
    *isBusy = true;
    chain().RestartCheck();
    Run();
    EXPECT_EQ(opened, Names());
    EXPECT_FALSE(areTapsBlocked);
    EXPECT_FALSE(chain().CanOpenWindow());
    *isBusy = false;
    Run();
    EXPECT_EQ(opened, Names{"piggy bank"});
  }
}

TEST_F(WorldCheckModelTest, WaitsWhileAnotherWindowCoversTheMainScreen) {
  due = {"piggy bank"};
  isMainScreenClear = false;
  chain().RestartCheck();
  Run();
  EXPECT_EQ(opened, Names());
  isMainScreenClear = true;
  Run();
  EXPECT_EQ(opened, Names{"piggy bank"});
}

TEST_F(WorldCheckModelTest, TheMainScreenTakesTapsAgainIfTheChainIsStuck) {
  due = {"piggy bank"};
  chain().RestartCheck();
  Run();
  EXPECT_TRUE(areTapsBlocked) << "the window never closes";
  Run(3);
  EXPECT_FALSE(areTapsBlocked);
}

}  // namespace
}  // namespace Vantrel
