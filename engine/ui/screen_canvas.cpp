#include "engine/ui/screen_canvas.h"

#include <algorithm>

#include "engine/graphics/camera.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace engine {

COMPONENT(ScreenCanvas);

void ScreenCanvas::OnCreate() {
  if (!Camera::Main()) node->Add<Camera>();
  Fit();
}

void ScreenCanvas::Fit() {
  Vec2 screen = ScreenSize();
  float unitsPerPixel = std::max(reference.x / screen.x, reference.y / screen.y);
  node->size = screen * unitsPerPixel;
  float scale = 1 / kCanvasUnitsPerWorldUnit;
  node->scale = {scale, scale, 1};
  if (Ref<Camera> camera = Camera::Main()) camera->halfHeight = node->size.y * scale / 2;
}

Vec2 ScreenToNode(Vec2 pixel, const Ref<Node>& node) { return node->FromWorld(ScreenToWorld(pixel)); }
Vec2 NodeToScreen(Vec2 point, const Ref<Node>& node) { return WorldToScreen(node->ToWorld(point)); }

}  // namespace engine
