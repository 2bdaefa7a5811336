// The ways to the developers' tools, by keys and taps.
#include "engine/ui/label.h"
#include "engine/ui/screen_canvas.h"
#include "game/app/played_game.h"
#include "game/debug/camera_window.h"
#include "game/debug/debug_model.h"
#include "game/debug/debug_window.h"
#include "game/debug/statistics.h"
#include "game/framework/game.h"

namespace Vantrel {
namespace {

class ToolsTest : public PlayedGameTest {
 protected:
  ToolsTest() { Features::only = {"Lobby", "DebugTools"}; }
  void PlayWithTools(const std::function<void()>& player) {
    Play([&] {
      Agree();
      UntilHotel();
      DebugModel::Instance().CloseDebug = false;  // as in a window
      Wait(1);
      player();
    });
  }
  static Ref<Node> Tool(const char* path) { return UIRoot::Instance().node->Find("Canvas/DebugTools")->Find(path); }
  static void PressF1() {
    TheInput().keys = {Key::Tools};
    HeadlessFrame(World::Get());
    TheInput().keys.clear();
    Wait(0.2);
  }
  static bool IsOpen() { return UIManager::Instance().IsOpen<DebugUiController>(); }
};

TEST_F(ToolsTest, AKeyOrAButtonOpensTheWindow) {
  PlayWithTools([] {
    PressF1();
    EXPECT_TRUE(IsOpen());
    TakePicture("commands", "debug");
    PressF1();
    EXPECT_FALSE(IsOpen());
    Tap(Tool("DebugButton"));
    Wait(0.2);
    EXPECT_TRUE(IsOpen());
    PressBack();
    EXPECT_FALSE(IsOpen());
    DebugModel::Instance().CloseDebug = true;
    Wait(0.1);
    EXPECT_FALSE(Tool("")->Active());
  });
}

TEST_F(ToolsTest, ATapShowsTheFiguresAndTwoOpenTheWindow) {
  PlayWithTools([] {
    const Ref<Node> figures = Tool("Statistics");
    EXPECT_FALSE(figures->Active());
    Tap(Tool("FpsButton"));
    Wait(1.5);
    EXPECT_TRUE(figures->Active());
    EXPECT_EQ(figures->Find<Label>("Fps")->text, "FPS:60.0");
    EXPECT_NE(figures->Find<Label>("Network")->text.find("\nLOGIN: LOG"), std::string::npos);
    EXPECT_NEAR(ProfilerSystem::Instance->FPS(), 60, 1);
    TakePicture("figures", "debug");
    Tap(Tool("FpsButton"));
    Wait(1);
    EXPECT_FALSE(figures->Active());
    EXPECT_FALSE(IsOpen());
    Tap(Tool("FpsButton"));
    Tap(Tool("FpsButton"));
    Wait(0.2);
    EXPECT_FALSE(figures->Active());
    EXPECT_TRUE(IsOpen());
  });
}

TEST_F(ToolsTest, TheFreeCameraMovesWhileAButtonIsHeldAndGoesBackAtTheEnd) {
  PlayWithTools([] {
    DebugModel::Instance().Do("FreeCamera");
    UntilOpen("UICameraDebug");
    const Node& world = *UIRoot::Instance().MapRoot;
    const Vec3 before = world.position;
    const Ref<UIWindow> window = UIManager::Instance().GetUIWindow<UIWindow>("UICameraDebug");
    const Vec2 at = NodeToScreen({}, window->node->Find("ButtonRight"));
    TheInput().touches = {{.phase = Touch::Phase::Down, .position = at}};
    HeadlessFrame(World::Get());
    TheInput().touches = {{.phase = Touch::Phase::Still, .position = at}};
    Wait(1);
    TheInput().touches = {{.phase = Touch::Phase::Up, .position = at}};
    HeadlessFrame(World::Get());
    TheInput().touches.clear();
    const float moved = before.x - world.position.x;
    EXPECT_NEAR(moved, 100, 5);
    Wait(1);
    EXPECT_EQ(before.x - world.position.x, moved);
    Press("UICameraDebug", "ButtonExit");
    Wait(0.2);
    EXPECT_EQ(world.position.x, before.x);
  });
}

}  // namespace
}  // namespace Vantrel
