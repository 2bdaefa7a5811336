// Moves the view of the hotel freely, with buttons that are held, and puts it back on leaving. The world is flat: "forward" comes nearer.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UICameraDebugController : public UIWindowController {
  DESCRIBED(UICameraDebugController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"UICameraDebug"};
  void PrivateAwake() override;
  void Tick(float seconds) override;
  void OnDestroy() override;

 private:
  Vec3 position_, rotation_, scale_;  // before
  std::string held_;  // the button; "": none
};

}  // namespace Vantrel
