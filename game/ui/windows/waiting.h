// What covers the screen while something runs: a spinner, and a fade.
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

// Keeps all taps until it is closed, or until its time is out.
namespace WaitingManager {
void OpenWindow(float timeOut = 30, float delayTime = 0);  // seconds; before `delayTime` it can't be seen
void CloseWindow();
bool IsOpening();
}  // namespace WaitingManager

// The same with something to do when the time is out.
class UIWaitingController : public UIWindow {
  DESCRIBED(UIWaitingController, UIWindow);

 public:
  static constexpr WindowPath kWindow{"Common/Waiting"};
  void Show(float timeout, std::function<void()> onTimeout);
  void Tick(float seconds) override;

 private:
  float timeout_ = 10;
  std::function<void()> onTimeout_;
};

// A full-screen image that comes and goes. The action always runs.
class FadeController : public Component {
  DESCRIBED(FadeController, Component);

 public:
  void Show(float time, std::function<void()> action);
  void Hide(float time, std::function<void()> action);

 private:
  Routine<> Fade(float from, float to, float time, std::function<void()> then);
};

}  // namespace Vantrel
