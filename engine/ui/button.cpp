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

static Picture PressedOf(const Ref<Image>& image) {
  std::string name = image && image->picture ? image->picture->name + "_pressed" : "";
  return Picture::Exists(name) ? Picture::Named(name) : Picture();
}

void Button::OnPointer(PointerEvent& event) {
  if (event.kind == PointerDown) {
    pressed_ = true;
    pressedPicture_ = PressedOf(node->Get<Image>());
  }
  if (event.kind == PointerUp) pressed_ = false;
  if (event.kind == PointerClick) Click();
}

void Button::Surround(Painter& painter) {
  static const Ref<Material> grey = Material::Make(Look::Grey);
  Ref<Image> image = node->Get<Image>();
  if (image) image->instead = !interactable ? disabled : pressed_ ? pressedPicture_ : Picture();
  bool another = image && image->instead;
  if (!interactable) another ? painter.FadeChildren(0.6f) : painter.SetMaterial(grey.get());
  else if (pressed_) another ? painter.MoveChildren({0, -sink}) : painter.Place({0.94f, 0, 0, 0.94f, 0, 0});
}

}  // namespace engine
