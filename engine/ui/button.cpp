#include "engine/ui/button.h"

#include "engine/graphics/material.h"
#include "engine/graphics/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/image.h"

namespace engine {

COMPONENT(Button);

void Button::Click() {
  if (!interactable) return;
  Ref<Button> self = this;  // the first listener may destroy it
  if (onClick) onClick.Call(node);
  click();
}

void Button::SetPressed(bool pressed) {
  pressed_ = pressed;
  Ref<Image> image = node->Get<Image>();
  if (!image) return;
  std::string name = image->picture ? image->picture->name + "_pressed" : "";
  image->instead = pressed && Picture::Exists(name) ? Picture::Named(name) : Picture();
}

void Button::OnPointer(PointerEvent& event) {
  if (event.kind == PointerDown) SetPressed(interactable);
  if (event.kind == PointerUp) SetPressed(false);
  if (event.kind == PointerClick) Click();
}

void Button::Surround(Painter& painter) {
  if (!interactable) {
    static const Ref<Material> grey = Material::Make(Look::Grey);
    painter.SetMaterial(grey.get());
  }
  if (!pressed_) return;
  Ref<Image> image = node->Get<Image>();
  if (image && image->instead) painter.MoveChildren({0, -sink});
  else painter.Place({0.94f, 0, 0, 0.94f, 0, 0});
}

}  // namespace engine
