#include "game/level/scene/map_resources.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/ui/image.h"

namespace Vantrel {

COMPONENT(HotelMapResController);

void HotelMapResController::OnCreate() {
  AnimatorsInMap = node->GetAllBelow<Animator>();
  SkeletonsInMap = node->GetAllBelow<SkeletonGraphic>();
  Box& all = PlayedPart;
  auto add = [&](Vec2 at, Vec2 size) {
    Box box{at - size * 0.5f, at + size * 0.5f};
    all = all.min == all.max ? box
                             : Box{{std::min(all.min.x, box.min.x), std::min(all.min.y, box.min.y)},
                                   {std::max(all.max.x, box.max.x), std::max(all.max.y, box.max.y)}};
  };
  if (Ref<Node> areas = node->Find("ResponseArea"))
    for (const Ref<Node>& area : areas->Children()) add(area->LocalPosition(), area->Size());
  for (const char* name : {"CableCar", "Elevator"})  // guests come and go by them
    if (Ref<Node> car = node->Find(name))
      for (const Ref<Node>& part : car->Children())
        if (part->Get<Image>()) add(Vec2(car->LocalPosition()) + Vec2(part->LocalPosition()), part->Size());
}

}  // namespace Vantrel
