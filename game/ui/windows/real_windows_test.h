// The base of tests that use the game's real layouts. Time passes only in Run and in simulated taps.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/device.h"
#include "engine/platform/app.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "game/ui/windows/system_windows.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

class RealWindowsTest : public testing::Test {
 protected:
  RealWindowsTest() {
    Time() = Clock();
    AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
    SetScreenSize(1280, 720);
    world.input = DispatchPointers;
    world.layout = LayOutAll;
    UIRoot::Instance();
  }
  ~RealWindowsTest() override {
    ClearTemplates();
    ClearAssetSources();
  }
  void Run(double seconds) {
    constexpr double kFrame = 1 / 60.0, kRoundingError = 1e-6;
    for (double t = 0; t < seconds - kRoundingError; t += kFrame) world.Frame(kFrame);
  }
  World world;
  Registrations windowHooks = RegisterWindowHooks();
  UIManager& windows = UIManager::Instance();
};

}  // namespace Vantrel
