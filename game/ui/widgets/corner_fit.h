// Moves a node at the left or right edge of the screen inwards on long screens, because those have rounded corners.
#pragma once

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class CornerFit : public Component {
  DESCRIBED(CornerFit, Component);
  FIELD(float, inset, 45);  // canvas units

 public:
  void OnEnable() override { OnFrame(0); }
  void OnFrame(float) override;

 private:
  float shift_ = 0;  // how far the node has moved to the right
};

}  // namespace Vantrel
