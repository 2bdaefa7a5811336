#include "game/framework/node_utils.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/ui/button.h"
#include "engine/ui/screen_canvas.h"
#include "engine/ui/scroll_view.h"

namespace Vantrel {

namespace CommonUtils {

void AddChild(const Ref<Node>& parent, const Ref<Node>& child) {
  if (!parent || !child) return;
  child->SetParent(parent, false);
  child->ResetPlace();
}
void SetVisible(const Ref<Node>& node, bool visible) {
  if (node && node->Active() != visible) node->SetActive(visible);
}
void DestroyAllChildren(const Ref<Node>& root) {
  if (root) root->DestroyChildren();
}
Vec2 ScreenToCanvasPos(const Ref<Node>& parent, Vec2 screen) { return ScreenToNode(screen, parent); }
Vec2 WorldToCanvasPos(const Ref<Node>& parent, Vec2 world) { return parent->FromWorld(world); }

float CalculateHorizontalNormalizedPosition(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment) {
  Box box = target->Rectangle();
  Vec2 point = {Lerp(box.min.x, box.max.x, alignment), box.centre().y};
  Box content = view->content->Rectangle();
  float x = view->content->FromWorld(target->ToWorld(point)).x - content.min.x;
  float shown = view->node->Size().x, hidden = content.size().x - shown;
  return hidden > 0 ? Clamp01((x - shown / 2) / hidden) : 0;
}
void HorizontallyAlign(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment) {
  view->SetPlace({CalculateHorizontalNormalizedPosition(view, target, alignment), view->Place().y});
}

void ScrollToTarget(const Ref<Node>& content, const Ref<ScrollView>& view, const Ref<Node>& target, int offset, int direction) {
  Vec2 way = view->node->FromWorld(content->WorldPosition()) - view->node->FromWorld(target->WorldPosition());
  Vec2 size = target->Size();
  float distance = static_cast<float>(offset);
  if (direction) content->position.y = way.y - distance - size.y * (1 - target->pivot.y);
  else content->position.x = way.x + distance + size.x * target->pivot.x;
}

}  // namespace CommonUtils

namespace TransformExtension {

void ChangeParent(const Ref<Node>& node, const Ref<Node>& parent, bool reset) {
  if (!node) return;
  node->SetParent(parent, true);
  if (reset) node->ResetPlace();
}
void Reset(const Ref<Node>& node) {
  if (node) node->ResetPlace();
}
int GetActiveChildCount(const Ref<Node>& node) {
  return static_cast<int>(
      std::count_if(node->Children().begin(), node->Children().end(), [](auto& child) { return child->Active(); }));
}

}  // namespace TransformExtension

namespace RectTransformExtension {

static Vec2 PointOf(AnchorType type) {
  std::string_view name = NameOf(type);
  auto has = [&](std::string_view word) { return name.find(word) != name.npos; };
  return {has("LEFT") ? 0.0f : has("RIGHT") ? 1.0f : 0.5f, has("BOTTOM") ? 0.0f : has("TOP") ? 1.0f : 0.5f};
}

void SetRectTransformAnchor(const Ref<Node>& rect, AnchorType type) {
  if (type != AnchorType::None) rect->anchorMin = rect->anchorMax = PointOf(type);
}

void SetFullRect(const Ref<Node>& rect) {
  rect->anchorMin = {0, 0};
  rect->anchorMax = {1, 1};
  rect->pivot = {0.5f, 0.5f};
  rect->size = {};
  rect->position = {};
  rect->scale = {1, 1, 1};
}

void MoveOrigin(const Ref<Node>& rect) {
  rect->anchorMin = rect->anchorMax = rect->pivot = {0.5f, 0.5f};
  rect->position = {};
  rect->scale = {1, 1, 0};
}

void CopyPositionFrom(const Ref<Node>& to, const Ref<Node>& from) {
  to->pivot = from->pivot;
  to->anchorMin = from->anchorMin;
  to->anchorMax = from->anchorMax;
  to->position = from->position;
  to->size = from->size;
}

void SetMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY) {
  Ref<Node> parent = rect->Parent();
  if (!parent.get()) return;
  Vec2 free = (parent->Size() - rect->Size()) * 0.5f, side = (PointOf(type) - Vec2{0.5f, 0.5f}) * 2;  // -1, 0 or 1
  rect->SetLocalPosition({side.x * (free.x - marginX), side.y * (free.y - marginY)});
}

void SetAnchorWithMarginAndSize(const Ref<Node>& rect, AnchorType type, float marginX, float marginY, float sizeX, float sizeY) {
  Vec2 point = PointOf(type);
  auto hang = [](float point, float margin, float wanted, float pivot, float& min, float& max, float& size, float& at) {
    if (point == 0.5f) return;  // as it was along this axis
    min = max = point;
    size = wanted;
    at = point == 0 ? margin + wanted * pivot : -margin - wanted * (1 - pivot);
  };
  hang(point.x, marginX, sizeX, rect->pivot.x, rect->anchorMin.x, rect->anchorMax.x, rect->size.x, rect->position.x);
  hang(point.y, marginY, sizeY, rect->pivot.y, rect->anchorMin.y, rect->anchorMax.y, rect->size.y, rect->position.y);
}

void SetAnchorWithMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY) {
  Vec2 size = rect->Size();
  SetAnchorWithMarginAndSize(rect, type, marginX, marginY, size.x, size.y);
}

}  // namespace RectTransformExtension

namespace NodeVisitor {

Ref<Node> FindChildInCondition(const Ref<Node>& node, const std::function<bool(const Ref<Node>&)>& condition) {
  if (!node) return nullptr;
  for (const Ref<Node>& child : node->Children()) {
    if (condition(child)) return child;
    if (Ref<Node> found = FindChildInCondition(child, condition)) return found;
  }
  return nullptr;
}
void VisitChildren(const Ref<Node>& node, const std::function<void(const Ref<Node>&)>& action) {
  if (!node) return;
  for (const Ref<Node>& child : std::vector(node->Children().begin(), node->Children().end())) {
    action(child);
    VisitChildren(child, action);
  }
}
void FindChildrenInCondition(const Ref<Node>& node, std::vector<Ref<Node>>& found,
                             const std::function<bool(const Ref<Node>&)>& condition) {
  VisitChildren(node, [&](const Ref<Node>& child) {
    if (condition(child)) found.push_back(child);
  });
}

}  // namespace NodeVisitor

namespace BezierUtils {

Vec3 CalculateCubicBezierPoint3(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
  float s = 1 - t;
  return p0 * (s * s * s) + p1 * (3 * s * s * t) + p2 * (3 * s * t * t) + p3 * (t * t * t);
}
Vec3 CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
  float s = 1 - t;
  return p0 * (s * s) + p1 * (2 * s * t) + p2 * (t * t);
}
template <class F>
static std::vector<Vec3> Points(int segments, F at) {
  std::vector<Vec3> points;
  for (int i = 1; i <= segments; ++i) points.push_back(at(static_cast<float>(i) / static_cast<float>(segments)));
  return points;
}
std::vector<Vec3> GetBeizerList3(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, int segments) {
  return Points(segments, [=](float t) { return CalculateCubicBezierPoint3(t, start, control1, control2, end); });
}
std::vector<Vec3> GetBeizerList(Vec3 start, Vec3 control, Vec3 end, int segments) {
  return Points(segments, [=](float t) { return CalculateCubicBezierPoint(t, start, control, end); });
}

}  // namespace BezierUtils

void UINodeWrapper::LogMissing(std::string_view path) const {
  LogError("GetItem failed, window controller name : ", TypeName(typeid(*this)), ",  key = ", path);
}
Ref<Node> UINodeWrapper::GetItem(std::string_view path) const {
  Ref<Node> item = TryGetItem(path);
  if (!item) LogMissing(path);
  return item;
}
Ref<Button> UINodeWrapper::BindButton(std::string_view path, std::function<void()> action) const {
  Ref<Node> item = GetItem(path);
  if (!item) return nullptr;
  Ref<Button> button = item->GetOrAdd<Button>();
  button->click.Set(std::move(action));
  return button;
}

}  // namespace Vantrel
