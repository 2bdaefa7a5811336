// Warns a player who wants to leave a level that the event items collected there would be lost. The player then quits the level
// or stays; the close button means staying. The layout must begin with "use=UI/Kit/LeaveWarning".
//
//   UIManager::Instance().Open<RoseWarning>("x3", quit, stay);  // calls Show("x3", quit, stay)
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class LeaveWarning : public UIWindowController {
  DESCRIBED(LeaveWarning, UIWindowController);

 public:
  void Show(const std::string& count, std::function<void()> quit, std::function<void()> stay);
  void PrivateAwake() override;

 protected:
  virtual void OnLeave() {}  // the player quits the level
  virtual const char* QuitSound() const { return "sfx_ui_Common_ClickButton"; }  // of the quit button and the close button
  virtual void Appear();
  virtual void Disappear();  // closes the window

 private:
  void CloseThen(const std::function<void()>& callback);
  std::function<void()> quit_, stay_;
};

}  // namespace Vantrel
