// The first minutes of a new player, who taps only what the guides point at. A picture of each step lies in pictures/first_hour.
#include "game/app/played_game.h"
#include "game/guide/follow.h"
#include "game/guide/world_guide.h"
#include "game/session/client_mgr.h"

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

}  // namespace
}  // namespace Vantrel
