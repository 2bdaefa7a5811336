// A room as players furnish it, by taps alone. A picture of each step lies in the build's folder pictures/room.
#include <optional>
#include <random>

#include "engine/graphics/camera.h"
#include "game/app/played_game.h"
#include "game/home/room_manager.h"
#include "game/home/windows/decoration_main.h"
#include "game/live/easter/easter_hud.h"
#include "game/lobby/main_ui.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/session/start_place.h"

namespace Vantrel {
namespace {

constexpr int kRoom = 501;

bool IsHeard(std::string_view music) {
  for (int id = 0; id < 1000; ++id)
    if (const auto* audio = Audio::AudioManager::Instance().GetAudio(id); audio && audio->clip.ends_with(music)) return true;
  return false;
}

constexpr char kHud[] = "EventEaster/EasterMainUI";

class RoomTest : public PlayedGameTest {
 protected:
  RoomTest() { Features::only = {"Lobby", "BattlePassActivityModel", "EasterModule"}; }
  void PlayRoom(const std::function<void()>& player, int width = 1280, int height = 720, const std::string& language = "en") {
    Play(player, {.width = width, .height = height, .room = kRoom}, language);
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
  static void GoHome() {
    Press(kHud, "LeftBottomGroup/Return");
    Until("the hotel", [] { return UIManager::Instance().IsOpen<MainUIController>(); });
  }
  static void GoThereAgain() {
    TheStartPlace().room = kRoom;
    UntilOpen(kHud);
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
  Tap(Deco().SelectPanel().ConfirmSelectBtn());
  Wait(0.5);
  Picture(Cat(node, "_c_bought"));
  return node;
}

TEST_F(RoomTest, TheWholeRoomIsFurnishedByTapsOnThreeScreens) {
  struct Screen {
    int width, height;
  };
  for (Screen screen : {Screen{1280, 720}, {1600, 720}, {1024, 768}}) {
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

// The profile as it lies on the disk at this moment, as if the game had been killed now.
struct Killed {
  explicit Killed(const std::string& data) : data(data), copy(data + "_killed") {
    fs::remove_all(copy);
    fs::copy(data, copy, fs::copy_options::recursive);
  }
  ~Killed() {
    fs::remove_all(data);
    fs::rename(copy, data);
  }
  std::string data, copy;
};

TEST_F(RoomTest, WhatWasPaidForIsThereWhenTheGameWasKilled) {
  std::optional<Killed> killed;
  PlayRoom([&] {
    UntilBubbles();
    TapBubble(50102);
    Wait(0.4);
    TapBubble(50102);
    Wait(0.1);
    killed.emplace(data);  // the eggs are still flying
  });
  killed.reset();
  PlayRoom([&] {
    UntilBubbles();
    EXPECT_EQ(UserData::Instance->GetRes(UserData::EasterEgg), 680);
    TapBubble(50102);  // it is paid: the furniture comes at once
    UntilStatus(DecoStatus::Decorating);
    Tap(Deco().SelectPanel().node()->Find("SelectFurnituresGroup/FurnituresLayout/FurnitureItem2"));
    Wait(0.3);
    Tap(Deco().SelectPanel().ConfirmSelectBtn());
    Wait(0.1);
    killed.emplace(data);  // it is still hopping into its place
  });
  killed.reset();
  PlayRoom([] {
    UntilBubbles();
    EXPECT_EQ(TheRoom().GetNode(50102)->CurrentItem()->GraphicId(), "50102_3#floor_3");
    EXPECT_EQ(UserData::Instance->GetRes(UserData::EasterEgg), 680);
  });
}

TEST_F(RoomTest, WhatIsTooDearSaysSoAndSomethingElseCanBeChosen) {
  PlayRoom([] {
    UntilBubbles();
    TapBubble(50102);
    Wait(0.4);
    TapBubble(50102);
    UntilStatus(DecoStatus::Decorating);
    UserData::Instance->SetRes(UserData::Coin, 0, ItemChangeReason::Debug);
    auto choose = [](const char* item) {
      Wait(0.5);
      Tap(Deco().SelectPanel().node()->Find(Cat("SelectFurnituresGroup/FurnituresLayout/", item)));
      Wait(0.4);
      Tap(Deco().SelectPanel().ConfirmSelectBtn());
    };
    choose("FurnitureItem2");
    UntilOpen("Home/UIMsgBoxWithTexture");
    Picture("too_dear");
    Press("Home/UIMsgBoxWithTexture", "BaseBoard/CloseButton");
    choose("FurnitureItem0");
    UntilBubbles();
    EXPECT_EQ(TheRoom().GetNode(50102)->CurrentItem()->GraphicId(), "50102_1#floor_1");
  });
}

TEST_F(RoomTest, ThePlayerMayGoHomeWhateverIsGoingOn) {
  auto goHomeAndBack = [] {
    GoHome();
    Wait(3);  // what flew has landed by now
    GoThereAgain();
  };
  PlayRoom([&] {
    UntilOpen(kHud);
    for (double moment : {0.5, 1.5, 4.0}) {  // the broom sweeps, dust flies, the plan hangs there
      Wait(moment);
      goHomeAndBack();
    }
    UntilBubbles();
    TapBubble(50102);
    Wait(0.4);
    TapBubble(50102);
    Wait(0.1);
    goHomeAndBack();  // while the eggs fly
    UntilBubbles();
    TapBubble(50102);
    UntilStatus(DecoStatus::Decorating);
    Wait(0.5);
    Tap(Deco().SelectPanel().ConfirmSelectBtn());
    Wait(0.2);
    goHomeAndBack();  // while what others like about it flies
    UntilBubbles();
    EXPECT_EQ(TheRoom().GetNode(50102)->CurrentItem()->GraphicId(), "50102_1#floor_1");
  });
}

// Somebody who taps about as fast as fingers can, and then goes on as people do.
TEST_F(RoomTest, WhateverIsTappedTheRoomCanBeFinished) {
  for (unsigned seed : {1u, 2u, 3u}) {
    SCOPED_TRACE(seed);
    fs::remove_all(data);
    PlayRoom([=] {
      UntilBubbles();
      std::mt19937 chance(seed);
      for (int frame = 0; frame < 20000; ++frame) {
        if (chance() % 5 == 0)
          TapAt({static_cast<float>(100 + chance() % 1050), static_cast<float>(80 + chance() % 560)});  // not home
        HeadlessFrame(World::Get());
      }
      for (int taps = 0; taps < 100 && !TheRoom().IsRoomComplete(); ++taps) {
        if (Deco().Status == DecoStatus::Decorating) Tap(Deco().SelectPanel().ConfirmSelectBtn());
        else if (UIBubble* bubble = Deco().GetAShowingBubble()) TapBubble(bubble->Id());
        Wait(1.2);
      }
      EXPECT_TRUE(TheRoom().IsRoomComplete()) << TheRoom().Data().GetUnFinishedNodeCount() << " " << NameOf(Deco().Status);
    });
  }
}

TEST_F(RoomTest, HomeAndBackAgainAllStandsWhereItStood) {
  PlayRoom([] {
    UntilBubbles();
    EXPECT_TRUE(IsHeard("bg_EasterDay")) << "the room's own";
    const int node = Furnish(0);
    UntilBubbles();
    const Vec2 floor = WorldToScreen(TheRoom().Root()->ToWorld({-200, -200}));  // tapped itself, to change it
    TapAt(floor);
    UntilStatus(DecoStatus::Decorating);
    Wait(0.6);
    TapAt({20, 20});
    UntilBubbles();
    const std::string chosen = TheRoom().Data().GetNodeSelectedItemId(node);
    GoHome();
    EXPECT_EQ(RoomManager::Instance->CurrentInRoom(), nullptr);
    EXPECT_FALSE(UIDecorationMainController::I());
    Wait(1);
    EXPECT_FALSE(IsHeard("bg_EasterDay"));
    GoThereAgain();
    UntilBubbles();
    EXPECT_EQ(TheRoom().GetNode(node)->CurrentItem()->GraphicId(), chosen);

    TapAt(floor);
    UntilStatus(DecoStatus::Decorating);
    EXPECT_EQ(Deco().SelectPanel().CurrentNodeId(), node);
    Wait(0.6);
    Picture("tapped");
    TapAt({20, 20});  // beside the panel: all stays as it was
    UntilBubbles();
    EXPECT_EQ(TheRoom().GetNode(node)->CurrentItem()->GraphicId(), chosen);
  });
}

}  // namespace
}  // namespace Vantrel
