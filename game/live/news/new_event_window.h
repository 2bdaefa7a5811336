// The news: a picture with a few words, and the way to the new version.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class NewEventController : public UIWindowController {
  DESCRIBED(NewEventController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/NewEvent"};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;

 private:
  void Fill();
};

}  // namespace Vantrel
