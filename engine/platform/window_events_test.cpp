// A window without a display gets the system's events, and the game sees them frame by frame.
#include "engine/platform/window_events.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/base/input.h"
#include "engine/graphics/device.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"

namespace engine {
namespace {

class WindowEventsTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    OpenDevice({200, 100, true, "test"});
  }
  void SetUp() override { Frame(); }

  static void Mouse(std::uint32_t type, int x, int y) {
    SDL_Event e{};
    e.type = type;
    if (type == SDL_MOUSEMOTION) e.motion.x = x, e.motion.y = y;
    else e.button.button = SDL_BUTTON_LEFT, e.button.x = x, e.button.y = y;
    SDL_PushEvent(&e);
  }
  static void Window(std::uint8_t event) {
    SDL_Event e{};
    e.type = SDL_WINDOWEVENT;
    e.window.event = event;
    SDL_PushEvent(&e);
  }
  // "Down 10,90": the one touch there is.
  static std::string Frame() {
    ReadWindowEvents();
    if (TheInput().touches.empty()) return "none";
    const Touch& t = TheInput().touches[0];
    const char* phases[] = {"Down", "Move", "Still", "Up", "Cancelled"};
    return Cat(phases[static_cast<int>(t.phase)], " ", t.position.x, ",", t.position.y);
  }
  World world;
};

TEST_F(WindowEventsTest, TheQuickestTapIsSeenWhole) {
  for (int tap = 0; tap < 2; ++tap) {
    Mouse(SDL_MOUSEBUTTONDOWN, 10, 10);
    Mouse(SDL_MOUSEBUTTONUP, 10, 10);
  }
  EXPECT_EQ(Frame(), "Down 10,90");
  EXPECT_EQ(Frame(), "Up 10,90");
  EXPECT_EQ(Frame(), "Down 10,90");
  EXPECT_EQ(Frame(), "Up 10,90");
  EXPECT_EQ(Frame(), "none");
}

TEST_F(WindowEventsTest, ADragIsPressedWhereItBegan) {
  Mouse(SDL_MOUSEMOTION, 5, 5);
  Mouse(SDL_MOUSEBUTTONDOWN, 10, 10);
  Mouse(SDL_MOUSEMOTION, 30, 10);
  Mouse(SDL_MOUSEMOTION, 50, 20);
  EXPECT_EQ(Frame(), "Down 10,90");
  EXPECT_EQ(Frame(), "Move 50,80");
  EXPECT_EQ(TheInput().touches[0].delta, Vec2(40, -10));
  EXPECT_EQ(Frame(), "Still 50,80");
  Window(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_EQ(Frame(), "Cancelled 50,80");
  Mouse(SDL_MOUSEBUTTONUP, 50, 20);
  EXPECT_EQ(Frame(), "none");
}

TEST_F(WindowEventsTest, TheWorldHearsOfPausesAndFieldsUseTheClipboard) {
  struct Listener : Component {
    void OnPause(bool paused) override { heard += paused ? "pause " : "back "; }
    void OnFocus(bool focus) override { heard += focus ? "focus " : "blur "; }
    std::string heard;
  };
  Ref<Listener> listener = Node::Create("listener", nullptr)->Add<Listener>();
  world.Frame(0);
  for (int event : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED})
    Window(static_cast<std::uint8_t>(event));
  Frame();
  EXPECT_EQ(listener->heard, "blur pause back focus ");
  ConnectTyping();
  Typing().copy("Grüße");
  EXPECT_EQ(Typing().paste(), "Grüße");
}

}  // namespace
}  // namespace engine
