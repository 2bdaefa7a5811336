// Shows the blueprint of a completed room, before the furniture drops in. The window's animation calls StartDisappear and End.
#pragma once

#include <functional>

#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class UIHomeCompleteController : public UIWindow {
  DESCRIBED(UIHomeCompleteController, UIWindow);
  METHOD(StartDisappear);
  METHOD(End);

 public:
  static constexpr WindowPath kWindow{"HotelUI/Home_complete_UI", UIWindowType::Normal};
  void InitUnderDrawing(int artId);  // sets the picture on the blueprint
  void StartDisappear() {
    if (OnStartDisappear) OnStartDisappear();
  }
  void End() {
    if (OnEnd) OnEnd();
  }
  std::function<void()> OnStartDisappear, OnEnd;
};

}  // namespace Vantrel
