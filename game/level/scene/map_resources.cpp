#include "game/level/scene/map_resources.h"

#include <algorithm>

#include "engine/scene/component_class.h"

namespace Vantrel {

COMPONENT(HotelMapResController);

void HotelMapResController::OnCreate() {
  AnimatorsInMap = node->GetAllBelow<Animator>();
  SkeletonsInMap = node->GetAllBelow<SkeletonGraphic>();
}

Box HotelMapResController::TappablePart() const {
  Box all{};
  if (Ref<Node> areas = node->Find("ResponseArea"))
    for (const Ref<Node>& area : areas->Children()) {
      Vec2 at = area->LocalPosition(), half = area->Size() * 0.5f;
      Box box{at - half, at + half};
      all = all.min == all.max ? box
                               : Box{{std::min(all.min.x, box.min.x), std::min(all.min.y, box.min.y)},
                                     {std::max(all.max.x, box.max.x), std::max(all.max.y, box.max.y)}};
    }
  return all;
}

}  // namespace Vantrel
