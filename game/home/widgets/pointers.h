// Small helpers that layouts place on their nodes.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace Vantrel {
using namespace engine;

// Points at a thing and hops.
class Arrow : public Component {
  DESCRIBED(Arrow, Component);

 public:
  enum Direction { LEFT = 1, RIGHT, UP, DOWN };  // where it points; it stands on the other side
  void SetTarget(const Ref<Node>& target, Direction dir, float scale = 1);

 private:
  Ref<Node> arrow_;
  Ref<Tween> hopping_;
};

// Hides its node when the other one is near, or gone.
class DistanceWatcher : public Component {
  DESCRIBED(DistanceWatcher, Component);
  FIELD(Ref<Node>, reference);

 public:
  void OnFrame(float) override;
};

// Keeps its node where the other one is.
class PositionFollower : public Component {
  DESCRIBED(PositionFollower, Component);
  FIELD(Ref<Node>, reference);

 public:
  void OnFrame(float) override;
};

}  // namespace Vantrel
