// A ribbon behind a moving node: as wide as told at the node, fading out in a point.
#pragma once

#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/graphics/picture.h"
#include "engine/scene/component.h"

namespace engine {

class Trail : public Component {
  DESCRIBED(Trail, Component);
  FIELD(float, seconds, 0.4f);               // that the node needs for its length
  FIELD(float, width, 24);
  FIELD(Colour, colour);
  FIELD(Picture, picture);                   // its left side lies at the node; none: a soft stripe that fades

 public:
  void Clear() { points_.clear(); }

  void OnEnable() override { Clear(); }
  void OnLateFrame() override;
  void Surround(Painter& painter) override;  // below anything else of its node

 private:
  struct Point {
    Vec2 place;  // in the world
    double time;
  };
  std::vector<Point> points_;  // the oldest first
};

}  // namespace engine
