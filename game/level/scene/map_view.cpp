#include "game/level/scene/map_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/input.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/screen_canvas.h"

namespace Vantrel {

COMPONENT(MapView);
COMPONENT(ScreenCorner);

constexpr float kDrawnBelow = 140;  // map units of foreground that are drawn below a map

float FittedSize(Vec2 map, Vec2 screen) { return std::min(screen.x / map.x, screen.y / map.y); }

float Standing(Vec2 map, float size, Vec2 screen) {
  const float spare = screen.y - map.y * size;
  return std::min(spare / 3, kDrawnBelow * size) - spare / 2;
}

void MapView::OnFirstFrame() {
  if (wanted_ == 0) LookAt({}, 0);
}

float MapView::Smallest() const { return FittedSize(node->Size(), node->Parent()->Size()); }

float MapView::Allowed(float size) const {
  float smallest = Smallest();  // on a narrow screen it is more than the largest
  return std::clamp(size, smallest, std::max(largest, smallest));
}

void MapView::LookAt(Vec2 point, float size) {
  speed_ = {};
  wanted_ = Allowed(size);
  Place(-point * wanted_, wanted_);
}

void MapView::Place(Vec2 position, float size) {
  size = Allowed(size);
  const Vec2 screen = node->Parent()->Size(), map = node->Size() * size, room = (map - screen) * 0.5f;
  node->scale = {size, size, 1};
  node->position = Vec2{room.x < 0 ? 0 : std::clamp(position.x, -room.x, room.x),
                        room.y < 0 ? Standing(node->Size(), size, screen) : std::clamp(position.y, -room.y, room.y)};
}

void MapView::Hold() {
  for (Finger& finger : fingers_) finger.under = ScreenToNode(finger.screen, node);
}

void MapView::OnPointer(PointerEvent& event) {
  if (event.kind == PointerDown && pressed) pressed(event.screen);
  if (held) return;
  if (event.kind == PointerScroll) {
    wanted_ = Allowed(wanted_ * std::pow(1.15f, event.delta.y));
    wheelAt_ = event.screen;
    return;
  }
  std::erase_if(fingers_, [&](const Finger& f) { return f.id == event.id; });
  if (event.kind == PointerDown) fingers_.push_back({event.id, event.screen, {}});
  Hold();
}

void MapView::OnFrame(float) {
  if (held) {
    fingers_.clear();
    speed_ = {};
    wanted_ = node->scale.x;
    if (float before = std::exchange(smallest_, Smallest()); before > 0 && before != smallest_ && reshaped) reshaped();
    return;
  }
  float seconds = std::max(0.001f, Time().unscaledDelta);
  for (Finger& finger : fingers_)
    for (const Touch& touch : TheInput().touches)
      if (touch.id == finger.id) finger.screen = touch.position;
  if (!fingers_.empty()) return Follow(seconds);

  Vec2 position = node->position;
  if (float before = std::exchange(smallest_, Smallest()); before != smallest_ && wanted_ <= std::max(before, smallest_))
    return LookAt(-position / node->scale.x, 0);  // the window has another shape, and who saw all of the map still does
  if (float size = node->scale.x; std::abs(wanted_ - size) > 0.0005f) {
    Vec2 under = ScreenToNode(wheelAt_, node);
    float next = Lerp(size, wanted_, 1 - std::exp(-14 * seconds));
    return Place(position + under * (size - next), next);
  }
  Place(position + speed_ * seconds, node->scale.x);
  speed_ = speed_ * std::exp(-5 * seconds);
}

void MapView::Follow(float seconds) {
  Ref<Node> screen = node->Parent();
  Vec2 before = node->position;
  Vec2 at = ScreenToNode(fingers_[0].screen, screen), under = fingers_[0].under;
  float size = node->scale.x;
  if (fingers_.size() > 1) {
    Vec2 other = ScreenToNode(fingers_[1].screen, screen), otherUnder = fingers_[1].under;
    size = (at - other).Length() / std::max(1.0f, (under - otherUnder).Length());
    at = (at + other) * 0.5f;
    under = (under + otherUnder) * 0.5f;
  }
  Place(at - under * size, size);
  wanted_ = node->scale.x;
  speed_ =
      fingers_.size() > 1 ? Vec2{} : Lerp(speed_, (Vec2(node->position) - before) * (1 / seconds), std::min(1.0f, seconds * 20));
}

// ---- what belongs to the screen

static Vec2 LowerCorner(Vec2 size, bool isLeft) { return {isLeft ? -size.x / 2 : size.x / 2, -size.y / 2}; }

void ScreenCorner::OnFirstFrame() {
  Ref<MapView> view = node->GetAbove<MapView>();
  if (!view) return;
  map_ = view->node;
  inside_ = Vec2(node->position) - LowerCorner(view->node->Size(), node->position.x < 0);
}

void ScreenCorner::OnLateFrame() {
  Ref<Node> map = map_.Lock();
  if (!map) return;
  const Vec2 corner = LowerCorner(map->Parent()->Size(), inside_.x > 0);
  node->position = (corner - Vec2(map->position)) / map->scale.x + inside_;
}

}  // namespace Vantrel
