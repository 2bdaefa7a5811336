// The game as a new player meets it, from the launch to the hotel.
#include <gtest/gtest.h>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/device.h"
#include "engine/platform/app.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/slider.h"
#include "game/app/game_main.h"
#include "game/framework/scene_fsm.h"
#include "game/session/client_mgr.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {
namespace {

class StartTest : public testing::Test {
 protected:
  StartTest() {
    Time() = Clock();
    AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
    SetScreenSize(1280, 720);
    world->input = DispatchPointers;
    world->layout = LayOutAll;
    StartGame();
  }
  ~StartTest() override {
    world.reset();
    ForgetTemplates();
    ClearAssetSources();
    ThePreferences().DeleteAll();
  }
  static SceneType Scene() { return SceneFsm::mInstance->GetCurrSceneType(); }
  // Seconds until it holds; 60 when it never does.
  double Until(const std::function<bool()>& holds) {
    double start = Time().unscaledTime;
    while (!holds() && Time().unscaledTime < start + 60) world->Frame(1 / 60.0);
    return Time().unscaledTime - start;
  }
  std::unique_ptr<World> world = std::make_unique<World>();
};

TEST_F(StartTest, ConsentThenTheHotelWithoutAnotherTap) {
  LogCapture log;
  UIManager& windows = UIManager::Instance();
  ASSERT_LT(Until([&] { return windows.IsWindowOpen("Common/PrivacyPolicy"); }), 0.2);
  EXPECT_EQ(Scene(), SceneType::Loading);
  Until([&] { return false; });  // it waits for the player
  Ref<UIWindow> consent = windows.GetUIWindow<UIWindow>("Common/PrivacyPolicy");
  ASSERT_TRUE(consent);
  Tap(consent->node->Find("PrivacyPolicy/UI/AgreeButton"));

  Ref<Slider> bar = UIRoot::Instance().mUILoading->Find<Slider>("Slider");
  float before = 0;
  bool back = false;
  double seconds = Until([&] {
    back |= bar->value < before;
    before = bar->value;
    return Scene() == SceneType::Hotel;
  });
  EXPECT_LT(seconds, 2);
  EXPECT_FALSE(back);
  EXPECT_EQ(before, 1);
  EXPECT_EQ(ClientMgr::Instance().CurLevelId, 11001);
  Until([&] { return !UIRoot::Instance().mUILoading->Active(); });
  for (const std::string& line : log.lines) EXPECT_EQ(line.find("error"), line.npos) << line;
}

TEST_F(StartTest, AnotherLanguageBuildsTheHotelAnew) {
  LogCapture log;
  UIManager& windows = UIManager::Instance();
  auto child = [&](const char* window, const char* path) {  // once the window has popped open
    EXPECT_LT(Until([&] { return windows.IsWindowOpen(window); }), 1) << window;
    Until([ready = Time().unscaledTime + 0.3] { return Time().unscaledTime > ready; });
    return windows.GetUIWindow<UIWindow>(window)->node->Find(path);
  };
  Tap(child("Common/PrivacyPolicy", "PrivacyPolicy/UI/AgreeButton"));
  Until([&] { return Scene() == SceneType::Hotel && !UIRoot::Instance().mUILoading->Active(); });

  windows.OpenWindow("HotelUI/Setting");
  Tap(child("HotelUI/Setting", "Set/ButtonObject/ButtonMultilingual"));
  Tap(child("HotelUI/ChooseLanguage", "ChooseLanguage/Scroll View/Viewport/Content")->Child(1));
  Tap(child("HotelUI/ChooseLanguage", "ChooseLanguage/OKtButton"));
  EXPECT_EQ(LocalizationManager::Instance().GetCurrentLocale(), "fr");
  EXPECT_FALSE(windows.IsWindowOpen("HotelUI/ChooseLanguage") || windows.IsWindowOpen("HotelUI/Setting"));
  EXPECT_LT(Until([&] { return Scene() == SceneType::Loading; }), 1);
  EXPECT_LT(Until([&] { return Scene() == SceneType::Hotel; }), 5);
  LocalizationManager::Instance().SetCurrentLocale("en");
}

}  // namespace
}  // namespace Vantrel
