#include "game/live/common/leave_warning.h"

#include "game/framework/ui_effects.h"

namespace Vantrel {

COMPONENT(LeaveWarning);

void LeaveWarning::PrivateAwake() {
  BindCloseButton("Root/TitleGroup/Close", QuitSound(), [this] { CloseThen(stay_); });
  BindClick("Root/BottomGroup/Continue", [this](auto&) { CloseThen(stay_); });
  BindClick("Root/BottomGroup/Quit", QuitSound(), [this] {
    OnLeave();
    CloseThen(quit_);
  });
}

void LeaveWarning::Show(const std::string& count, std::function<void()> quit, std::function<void()> stay) {
  quit_ = std::move(quit);
  stay_ = std::move(stay);
  SetText("Root/ContentGroup/CountText", count);
  Appear();
}
void LeaveWarning::Appear() { TweenOpen(GetItem("Root")); }
void LeaveWarning::Disappear() { CloseWithTween(GetItem("Root")); }

void LeaveWarning::CloseThen(const std::function<void()>& callback) {
  Disappear();
  if (callback) callback();
}

}  // namespace Vantrel
