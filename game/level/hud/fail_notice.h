// Shows why a level was lost: first a spotlight on the mistake, then the reason in words. After five seconds, it opens the window
// that offers a second chance.
#pragma once

#include "engine/graphics/material.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class LevelFailShortController : public UIWindowController {
  DESCRIBED(LevelFailShortController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelFailShort"};
  void Show();

 private:
  void ShowSpotlight();
  void ShowReason();
  Ref<Material> veil_;  // darkens everything outside the spotlight
};

}  // namespace Vantrel
