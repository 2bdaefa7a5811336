#include "engine/ui/toggle.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace engine {

COMPONENT(ToggleGroup);
COMPONENT(Toggle);

void Toggle::ShowMarks() {
  if (mark) mark->SetActive(on);
  if (offMark) offMark->SetActive(!on);
}

void Toggle::SetQuietly(bool value) {
  on = value;
  ShowMarks();
}

void Toggle::Set(bool value) {
  if (value == on) return;
  SetQuietly(value);
  if (on && group)
    for (const Ref<Toggle>& other : group->node->GetAllBelow<Toggle>())
      if (other->group == group && other.get() != this) other->Set(false);
  if (onChange) onChange.Call(node);
  changed(on);
}

void Toggle::OnPointer(PointerEvent& event) {
  if (event.kind != PointerClick || !interactable) return;
  if (on && group && !group->allowsNone) return;
  Set(!on);
}

}  // namespace engine
