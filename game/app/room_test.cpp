// A room as players furnish it, by taps alone. A picture of each step lies in the build's folder pictures/room.
#include "game/app/played_game.h"
#include "game/home/windows/decoration_main.h"
#include "game/home/windows/room_visit.h"

namespace Vantrel {
namespace {

constexpr int kRoom = 501;

class RoomTest : public PlayedGameTest {
 protected:
  void PlayRoom(const std::function<void()>& player, int width = 1280, int height = 720, const std::string& language = "en") {
    Play([&] {
      if (ThePreferences().Int("GDPR") == 0) Agree();
      player();
    }, {.width = width, .height = height, .room = kRoom}, language);
  }
  static UIDecorationMainController& Deco() { return *UIDecorationMainController::I(); }
  static Room& TheRoom() { return *RoomManager::Instance->CurrentInRoom(); }
  static void UntilBubbles() {
    Until("bubbles", [] { return UIDecorationMainController::I() && Deco().GetAShowingBubble(); });
    Wait(1.1);  // until they have come to rest
  }
  static void TapBubble(int node) { Tap(Deco().GetBubble(node)->node()->Find("PlaceBg_Rectangle")); }
  static void UntilStatus(DecoStatus status) {
    Until(NameOf(status), [=] { return Deco().Status == status; });
  }
  static int Furnish(std::size_t choice);
  static void Picture(const std::string& name) { TakePicture(name, "room"); }
};

// Buys the first place that has a bubble and puts a piece of furniture there; gives its id.
int RoomTest::Furnish(std::size_t choice) {
  UntilBubbles();
  const int node = Deco().GetAShowingBubble()->Id();
  TapBubble(node);
  Wait(0.4);
  Picture(Cat(node, "_a_price"));
  TapBubble(node);
  UntilStatus(DecoStatus::Decorating);
  Wait(0.5);
  Picture(Cat(node, "_b_choice"));
  Tap(Deco().SelectPanel().node()->Find(Cat("SelectFurnituresGroup/FurnituresLayout/FurnitureItem", choice)));
  Wait(0.4);
  Picture(Cat(node, "_c_tried"));
  Tap(Deco().SelectPanel().ConfirmSelectBtn());
  Wait(0.5);
  Picture(Cat(node, "_d_bought"));
  return node;
}

TEST_F(RoomTest, TheWholeRoomIsFurnishedByTapsOnThreeScreens) {
  struct Screen {
    int width, height;
  };
  for (Screen screen : {Screen{1920, 1080}, {2400, 1080}, {1024, 768}}) {
    SCOPED_TRACE(screen.width);
    fs::remove_all(data);
    PlayRoom(
        [] {
          Until("the room", [] { return RoomManager::Instance->CurrentInRoom() != nullptr; });
          Wait(0.3);
          Picture("0_dirty");
          Wait(1.5);
          Picture("0_swept");
          Wait(3);
          Picture("0_plan");
          for (std::size_t i = 0; i < 9; ++i) Furnish((i * 2 + 1) % 3);
          Until("the plan", [] { return UIManager::Instance().IsWindowOpen("HotelUI/Home_complete_UI"); });
          Wait(1);
          Picture("9_complete");
          Wait(4);
          Picture("9_show");
          Until("the flash", [] { return static_cast<bool>(TheRoom().Root()->Find("Flash")); });
          Wait(0.2);
          Picture("9_flash");
          Until("the end", [] { return !UIManager::Instance().IsWindowOpen("HotelUI/Home_complete_UI"); });
          Wait(1);
          Picture("9_room");
          EXPECT_TRUE(TheRoom().IsRoomComplete());
          EXPECT_EQ(TheRoom().Data().GetUnFinishedNodeCount(), 0);
          EXPECT_EQ(UserData::Instance->GetRes(UserData::EasterEgg), 0);
        },
        screen.width, screen.height);
  }
}

}  // namespace
}  // namespace Vantrel
