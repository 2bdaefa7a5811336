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
  static void Picture(const std::string& name) { TakePicture(name, "room"); }
};

TEST_F(RoomTest, Look) {
  struct Screen { int w, h; } screen{1920, 1080};
  if (const char* s = std::getenv("ROOM_SCREEN")) std::sscanf(s, "%dx%d", &screen.w, &screen.h);
  PlayRoom([] {
    Until("room", [] { return RoomManager::Instance && RoomManager::Instance->CurrentInRoom(); });
    Wait(0.5); Picture("01_dirty");
    Wait(1.2); Picture("02_sweep");
    Wait(2.5); Picture("03_plan");
    UntilBubbles(); Picture("04_bubbles");
    TapBubble(50102); Wait(0.5); Picture("05_price");
    TapBubble(50102); Wait(0.3); Picture("06_paid");
    UntilStatus(DecoStatus::Decorating); Wait(0.1); Picture("07_choice");
    Wait(1);
    Tap(Deco().SelectPanel().node()->Find("SelectFurnituresGroup/FurnituresLayout/FurnitureItem2")); Wait(0.3); Picture("08_try"); Wait(0.7);
    Tap(Deco().SelectPanel().node()->Find("SelectFurnituresGroup/FurnituresLayout/FurnitureItem0")); Wait(1);
    Tap(Deco().SelectPanel().ConfirmSelectBtn()); Wait(0.4); Picture("09_bought");
    UntilBubbles(); Picture("10_next");
  }, screen.w, screen.h);
}

}  // namespace
}  // namespace Vantrel
