// On the root of every map scene: what the scene has to give to those who play in it.
#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/animation/skeleton_graphic.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

class HotelMapResController : public Component {
  DESCRIBED(HotelMapResController, Component);
  FIELD(Ref<Node>, EvelvatorInsideRoot);      // gates and what else rides in front of its guests
  FIELD(Vec3, EvelvatorInsideOffset);         // its place in the elevator
  FIELD(Ref<Animator>, EvelvatorAnimator);
  FIELD(Ref<Node>, MusicianTransform);        // the musician's body

 public:
  std::vector<Ref<Animator>> AnimatorsInMap;  // all of the scene, as it was made: they stand still while the level does
  std::vector<Ref<SkeletonGraphic>> SkeletonsInMap;
  Box PlayedPart;                             // in the map's own units: what a screen has to show. Cars are where they stop

  void OnCreate() override;
};

}  // namespace Vantrel
