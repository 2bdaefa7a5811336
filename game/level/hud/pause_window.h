// The windows that pause a level.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

// The player can continue, quit, open the help, or change the settings for sound and vibration.
class LevelPauseController : public UIWindowController {
  DESCRIBED(LevelPauseController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelPause"};
  void Show();
  void PrivateAwake() override;
  void OnCloseWindow(bool) override;

 private:
  void ShowSettings();
};

// Asks whether the player really wants to quit, which costs one energy.
class LevelQuitController : public UIWindowController {
  DESCRIBED(LevelQuitController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelQuit"};
  void Show();
  void PrivateAwake() override;
  void OnCloseWindow(bool destroy) override;

 private:
  void Quit();
};

}  // namespace Vantrel
