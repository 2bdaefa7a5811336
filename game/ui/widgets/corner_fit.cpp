#include "game/ui/widgets/corner_fit.h"

#include <utility>

#include "engine/graphics/camera.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace Vantrel {

COMPONENT(CornerFit);

constexpr float kLongScreen = 2;  // the width of a long screen, divided by its height

void CornerFit::OnFrame(float) {
  const bool isLong = ScreenSize().x >= kLongScreen * ScreenSize().y;
  const bool isAtRightEdge = node->anchorMin.x > 0.5f;  // read each time, because the node may change sides
  const float inwards = isAtRightEdge ? -inset : inset;
  const float shift = isLong ? inwards : 0;
  node->position.x += shift - std::exchange(shift_, shift);
}

}  // namespace Vantrel
