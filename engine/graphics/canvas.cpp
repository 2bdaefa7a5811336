#include "engine/graphics/canvas.h"

#include "engine/graphics/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace engine {

COMPONENT(Canvas);
COMPONENT(CanvasGroup);
COMPONENT(Mask);

void Canvas::Surround(Painter& painter) {
  if (overrideSorting) painter.SortAs(sortingLayer, sortingOrder);
}
void CanvasGroup::Surround(Painter& painter) { painter.Fade(alpha); }
void Mask::Surround(Painter& painter) {
  if (picture) painter.ClipToPicture(picture, painter.rectangle());
  else painter.Clip(painter.rectangle());
}

}  // namespace engine
