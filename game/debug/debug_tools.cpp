#include "game/debug/debug_tools.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/input.h"
#include "engine/platform/app.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "game/debug/debug_model.h"
#include "game/debug/debug_window.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

FEATURE(DebugTools);

constexpr char kCloseFps[] = "CloseFPSSaveKey";

static void OpenDebugWindow() { UIManager::Instance().Open<DebugUiController>(); }

DebugTools::DebugTools() {
  DebugModel::Instance();  // it has things to do
  if (RunningOptions().headless) return;  // pictures and simulated players see what players see
  screen_ = MakeFromTemplate("UI/HotelUI/DebugTools", UIRoot::Instance().node->Find("Canvas"));
  auto bind = [this](const char* button, std::function<void()> call) { screen_->Find<Button>(button)->click.Add(std::move(call)); };
  bind("DebugButton", [] {
    AudioManager::PlaySound("sfx_button_s");
    OpenDebugWindow();
  });
  bind("FpsButton", [this] { TapFps(); });
}

DebugTools::~DebugTools() {
  if (screen_) screen_->Destroy();
}

void DebugTools::TapFps() {
  bool& closed = DebugModel::Instance().CloseFPS;
  closed = !closed;
  ThePreferences().SetInt(kCloseFps, closed ? 0 : 1);
  if (Time().time < firstTap_ + 0.5) OpenDebugWindow();
  else firstTap_ = Time().time;
}

void DebugTools::Update(float) {
  const auto& keys = TheInput().keys;
  if (std::find(keys.begin(), keys.end(), Key::Tools) != keys.end()) {
    if (UIManager::Instance().IsOpen<DebugUiController>()) CloseDebugWindows();
    else OpenDebugWindow();
  }
}

}  // namespace Vantrel
