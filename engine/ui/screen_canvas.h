// The root of the UI: a canvas of 1365 x 768 units that fills the screen, higher on squarer screens and wider on longer ones.
#pragma once

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class ScreenCanvas : public Component {
  DESCRIBED(ScreenCanvas, Component);
  FIELD(Vec2, reference, 1365, 768);  // always visible as a whole

 public:
  void OnCreate() override;
  void OnLateFrame() override { Fit(); }
  void Fit();  // to the screen's present size; the main camera follows; when there is none it brings one
};

// A point of the screen in a node's own units, and back. Through the main camera, or the one that shows a whole canvas.
Vec2 ScreenToNode(Vec2 pixel, const Ref<Node>& node);
Vec2 NodeToScreen(Vec2 point, const Ref<Node>& node);

}  // namespace engine
