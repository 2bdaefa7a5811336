// Something to tap. Its picture changes to "<picture>_pressed" under the finger when there is one; what lies on it sinks along.
//
//   OK size=171,68 + Image picture=btn_leaf_m + Button onClick=OnOk
#pragma once

#include "engine/base/describe.h"
#include "engine/base/signal.h"
#include "engine/graphics/picture.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer.h"

namespace engine {

class Button : public Component, public PointerTarget, public RayTarget {
  DESCRIBED(Button, Component);
  FIELD(Binding, onClick);
  FIELD(bool, interactable, true);  // false: taps end here, and it looks so
  FIELD(Picture, disabled);         // shown then, with all that lies on it faded; empty: its own picture in grey
  FIELD(float, sink, 5);            // units that its children go down with the pressed picture

 public:
  Signal<> click;  // after onClick

  void Click();                     // as if it had been tapped
  void OnDisable() override { held_ = false; }
  void ForgetListeners() override { click.Clear(); }
  void Surround(Painter& painter) override;
  unsigned Handles() const override { return PointerDown | PointerUp | PointerClick | PointerEnter | PointerExit; }
  void OnPointer(PointerEvent& event) override;
  bool CatchesRays() const override { return true; }  // also without a picture

 private:
  bool held_ = false, over_ = false;  // by a finger; it looks pressed when both are so
  Picture pressedPicture_;
};

}  // namespace engine
