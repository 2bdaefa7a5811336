// What went wrong: a light on the place where it happened, then its name. After five seconds it asks for another chance.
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
  void ShowPlace();
  void ShowTips();
  Ref<Material> mask_;  // darkens all but the place
};

}  // namespace Vantrel
