#include "game/ui/widgets/tablet_scale.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "game/framework/screen_shape.h"

namespace Vantrel {

COMPONENT(TabletScale);

void TabletScale::OnFrame(float) {
  constexpr float kScale = 0.82f;
  const bool isTablet = IsLE_16_10();
  if (isTablet == isSmall_) return;
  isSmall_ = isTablet;
  node->scale = isTablet ? Vec3{kScale, kScale, 1} : Vec3{1, 1, 1};
}

}  // namespace Vantrel
