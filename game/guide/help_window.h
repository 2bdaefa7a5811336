// How a level is played, in pictures. The pause window opens it; a tap anywhere closes it.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class HotelGameHelpUIController : public UIWindowController {
  DESCRIBED(HotelGameHelpUIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/HotelGameHelpUI", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
};

}  // namespace Vantrel
