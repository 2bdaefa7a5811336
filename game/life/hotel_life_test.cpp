// The first hotel as it is built, and an hour of life in it.
#include "game/life/hotel_life.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/input.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/screen_canvas.h"
#include "game/life/map_view.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {
namespace {

const WindowClass kSetting{"HotelUI/Setting", "UIInDevelopingController"};  // its own class is further up

AssetSource Content() { return AssetFolder(std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + "/content"); }

class HotelLifeTest : public testing::Test {
 protected:
  HotelLifeTest() {
    AddAssetSource(Content());
    Time() = Clock();
    Chance() = Random(7);
    SetScreenSize(1920, 1080);
  }
  ~HotelLifeTest() { ClearAssetSources(); }
  World world;
  LogCapture log;
};

TEST_F(HotelLifeTest, NobodyGetsStuckInAnHour) {
  ShowHotelLife();
  world.Frame(1 / 60.0);
  std::map<int, double> since;  // when each guest came
  double longest = 0;
  int last = 0;
  while (Time().time < 3600) {
    for (int i = 0; i < 30; ++i) world.Frame(1 / 30.0);
    for (const Ref<Visitor>& guest : world.Root()->GetAllBelow<Visitor>()) {
      double came = since.try_emplace(guest->ID, Time().time).first->second;
      longest = std::max(longest, Time().time - came);
      last = std::max(last, guest->ID);
    }
  }
  EXPECT_GT(last, 200);
  EXPECT_LT(longest, 300);
  for (const std::string& line : log.lines) EXPECT_TRUE(line.starts_with("队列")) << line;  // only the lines moving up
}

TEST_F(HotelLifeTest, ItsPanelTakesTapsThatTheMapDoesNotGet) {
  world.input = DispatchPointers;
  ShowHotelLife();
  world.Frame(0.02);
  Ref<Node> pause = world.Root()->FindDeep("PauseButton");
  Tap(pause);
  EXPECT_EQ(Time().timeScale, 0);
  EXPECT_TRUE(UIManager::Instance().CloseWindow("HotelUI/Setting"));
  world.Frame(0.02);
  EXPECT_EQ(Time().timeScale, 1);
  Tap(pause);
  EXPECT_EQ(Time().timeScale, 0);
  world.ChangeScene([] {});
  world.Frame(0.02);
  EXPECT_EQ(Time().timeScale, 1) << "the next scene would stand still";
}

TEST_F(HotelLifeTest, WhatLiesUnderTwoFingersStaysThere) {
  ShowHotelLife();
  world.Frame(0.02);
  Ref<MapView> view = world.Root()->GetBelow<MapView>();
  world.input = DispatchPointers;
  auto touch = [&](Touch::Phase phase, Vec2 a, Vec2 b) {
    TheInput().touches = {{1, phase, a, {}}, {2, phase, b, {}}};
    world.Frame(0.02);
  };
  auto under = [&](Vec2 screen) { return ScreenToNode(screen, view->node); };
  Vec2 a = {800, 500}, b = {1100, 600};
  touch(Touch::Phase::Down, a, b);
  Vec2 first = under(a), second = under(b);
  a = {700, 450}, b = {1150, 600};
  touch(Touch::Phase::Move, a, b);
  EXPECT_NEAR((under(a) - first).Length(), 0, 12);  // fingers may turn, the map doesn't
  EXPECT_NEAR((under(b) - second).Length(), 0, 12);
  EXPECT_GT(view->node->scale.x, 1.1f);
  for (int i = 0; i < 60; ++i)
    touch(Touch::Phase::Move, {950, 540}, {960, 540});  // pinched together: the map still covers the screen
  EXPECT_NEAR(view->node->scale.x, 0.8f, 0.001f);
  EXPECT_NEAR(view->node->position.Length(), 0, 0.01f);
  touch(Touch::Phase::Up, {950, 540}, {960, 540});
  TheInput() = {};
  for (auto [width, size] : {std::pair(1000, 1.536f), {1920, 0.8f}}) {  // the window is made narrow and wide again
    SetScreenSize(width, 1080);
    for (int i = 0; i < 9; ++i) world.Frame(0.02);
    EXPECT_NEAR(view->node->scale.x, size, 0.01f) << width;
    EXPECT_NEAR(view->node->position.Length(), 0, 0.01f) << width;
  }
}

[[noreturn]] void LiveWithDamaged(const std::vector<std::string>& damaged) {
  AddAssetSource(Content());
  AddAssetSource([=](const std::string& path) -> Bytes {
    if (std::none_of(damaged.begin(), damaged.end(), [&](const std::string& file) { return path.ends_with(file); })) return nullptr;
    std::string bytes = *Content()(path);
    return std::make_shared<std::string>(bytes.replace(0, 20, "something else = here"));
  });
  SetScreenSize(320, 180);
  {
    World world;
    world.layout = LayOutAll;
    ShowHotelLife();
    for (int i = 0; i < 600; ++i) world.Frame(0.1);
    DrawWorld();
  }
  std::exit(0);
}

TEST(HotelLifeDeathTest, DamagedFilesAreNamedAndLifeGoesOn) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // what one has read, another must not find
  for (const std::vector<std::string>& files : std::vector<std::vector<std::string>>{
           {"ui/hotelmaps/map11/map11.layout"},
           {"level/pictures.json", "animations.json"},  // without them nobody asks for some of the others
           {"ui/hotelmaps/clips/look.clip", "effects/effects.json", "level/0.page", "ui/text_styles.json", "fonts/quicksand-bold.ttf",
            "sfx_level_money.ogg"}})
    EXPECT_EXIT(LiveWithDamaged(files), testing::ExitedWithCode(0), testing::Truly([=](const std::string& log) {
                  return std::all_of(files.begin(), files.end(),
                                     [&](const std::string& file) { return Lower(log).find(file) != log.npos; });
                }));
}

}  // namespace
}  // namespace Vantrel
