// Where a thing of a room is tapped: inside its corners, going round, in its node's units.
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class TouchShape : public Component {
  DESCRIBED(TouchShape, Component);
  FIELD(std::vector<Vec2>, points);

 public:
  bool Contains(Vec2 point) const;
};

}  // namespace Vantrel
