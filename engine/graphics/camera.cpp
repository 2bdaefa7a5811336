#include "engine/graphics/camera.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace engine {

COMPONENT(Camera);

std::vector<Ref<Camera>>& Camera::All() {
  static std::vector<Ref<Camera>> running;
  return running;
}
void Camera::OnEnable() { All().push_back(this); }
void Camera::OnDisable() { std::erase(All(), Ref<Camera>(this)); }

Ref<Camera> Camera::Main() {
  Ref<Camera> main;
  for (const Ref<Camera>& camera : All())
    if (!camera->target && (!main || camera->order < main->order)) main = camera;
  return main;
}

static Vec2 TargetSize(const Camera& camera) {
  if (!camera.target) return ScreenSize();
  return {static_cast<float>(camera.target->width()), static_cast<float>(camera.target->height())};
}

Box Camera::View() const {
  Vec2 target = TargetSize(*this);
  Vec2 half = {halfHeight * target.x / target.y, halfHeight};
  Vec2 middle = node->WorldPosition();
  return {middle - half, middle + half};
}

Vec2 Camera::ScreenToWorld(Vec2 pixel) const {
  Box view = View();
  Vec2 target = TargetSize(*this);
  return view.min + view.size() * Vec2{pixel.x / target.x, pixel.y / target.y};
}

Vec2 Camera::WorldToScreen(Vec2 point) const {
  Box view = View();
  Vec2 size = view.size(), from = point - view.min;
  return TargetSize(*this) * Vec2{from.x / size.x, from.y / size.y};
}

Box ScreenView() {
  if (Ref<Camera> camera = Camera::Main()) return camera->View();
  Vec2 screen = ScreenSize();
  Vec2 half = {3.84f * screen.x / screen.y, 3.84f};
  return {-half, half};
}
Vec2 ScreenToWorld(Vec2 pixel) {
  Box view = ScreenView();
  Vec2 screen = ScreenSize();
  return view.min + view.size() * Vec2{pixel.x / screen.x, pixel.y / screen.y};
}
Vec2 WorldToScreen(Vec2 point) {
  Box view = ScreenView();
  Vec2 size = view.size(), from = point - view.min;
  return ScreenSize() * Vec2{from.x / size.x, from.y / size.y};
}

}  // namespace engine
