// The panel over a running level: clock, guests, objective, the waiter's hands, boosters.
#pragma once

#include "engine/ui/image.h"
#include "game/level/session/level_session.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class HotelGameUIController : public UIWindowController {
  DESCRIBED(HotelGameUIController, UIWindowController);

 public:
  Ref<Image> ObjectiveIcon;                    // where what counts flies to
  Ref<Node> LeftHandBtn, RightHandBtn, ClearStepBtn, PauseBtn, Booster1, Booster2;
  Ref<Node> GoalIcon(eFaildConditionType condition) const;  // None: the objective's
  void ShowMask();                             // the level is over: nothing more to tap
  void ShowLoveProgressbar();                  // in hotels with a lovers' table
  void FlyLovingHeart(const Ref<Node>& from, std::function<void()> landed);
  void OnClickPauseBtn();
  void OnClickLeftHandBtn();
  void OnClickRightHandBtn();
  void OnClickBooster1();
  void OnClickBooster2();
};

}  // namespace Vantrel
