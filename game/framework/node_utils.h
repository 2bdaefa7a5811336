// Placing nodes and rectangles, as the game's windows and maps do it again and again. A missing node is left alone.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace engine {
class Button;
class ScrollView;
}  // namespace engine

namespace Vantrel {
using namespace engine;

ENUM(AnchorType, None, BOTTOM, RIGHT_TOP, LEFT, LEFT_TOP, MIDDLE, RIGHT_BOTTOM, RIGHT, LEFT_BOTTOM, TOP);

namespace CommonUtils {
void AddChild(const Ref<Node>& parent, const Ref<Node>& child);  // at its origin, upright, at scale 1
void SetVisible(const Ref<Node>& node, bool visible);
void DestroyAllChildren(const Ref<Node>& root);
Vec2 ScreenToCanvasPos(const Ref<Node>& parent, Vec2 screen);    // in the parent's own units
Vec2 WorldToCanvasPos(const Ref<Node>& parent, Vec2 world);
// Where a horizontal list has to stand so that the target's left edge (0), middle (0.5) or right edge (1) is in the middle.
float CalculateHorizontalNormalizedPosition(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment);
void HorizontallyAlign(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment);
// Moves content that hangs from the view's upper or left edge until the target is so far from it; `direction` 0: sideways.
void ScrollToTarget(const Ref<Node>& content, const Ref<ScrollView>& view, const Ref<Node>& target, int offset, int direction);
}  // namespace CommonUtils

namespace TransformExtension {
void ChangeParent(const Ref<Node>& node, const Ref<Node>& parent, bool reset);  // keeps its place in the world, unless it is reset
void Reset(const Ref<Node>& node);
int GetActiveChildCount(const Ref<Node>& node);
}  // namespace TransformExtension

namespace RectTransformExtension {
void SetRectTransformAnchor(const Ref<Node>& rect, AnchorType type);
void SetFullRect(const Ref<Node>& rect);  // fills its parent
void MoveOrigin(const Ref<Node>& rect);  // into its parent's middle
void CopyPositionFrom(const Ref<Node>& to, const Ref<Node>& from);  // anchors, pivot, position and size
void SetMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY);  // from its parent's edges
// Hangs it from its parent's edges, at a distance and with a size.
void SetAnchorWithMarginAndSize(const Ref<Node>& rect, AnchorType type, float marginX, float marginY, float sizeX, float sizeY);
void SetAnchorWithMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY);  // with its present size
}  // namespace RectTransformExtension

namespace NodeVisitor {
Ref<Node> FindChildInCondition(const Ref<Node>& node, const std::function<bool(const Ref<Node>&)>& condition);  // depth first
void FindChildrenInCondition(const Ref<Node>& node, std::vector<Ref<Node>>& found,
                             const std::function<bool(const Ref<Node>&)>& condition);
void VisitChildren(const Ref<Node>& node, const std::function<void(const Ref<Node>&)>& action);  // all below, not itself
}  // namespace NodeVisitor

namespace BezierUtils {
Vec3 CalculateCubicBezierPoint3(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
Vec3 CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2);  // of one control point
std::vector<Vec3> GetBeizerList3(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, int segments);  // without the start
std::vector<Vec3> GetBeizerList(Vec3 start, Vec3 control, Vec3 end, int segments);
}  // namespace BezierUtils

// A part of a window that binds its children by path. Its node may die before it.
class UINodeWrapper {
 public:
  explicit UINodeWrapper(Ref<Node> node) : node_(std::move(node)) {}
  virtual ~UINodeWrapper() = default;
  const Ref<Node>& node() const { return node_; }
  void SetActive(bool active) const { CommonUtils::SetVisible(node_, active); }

  Ref<Node> TryGetItem(std::string_view path) const { return node_ ? node_->Find(path) : nullptr; }
  Ref<Node> GetItem(std::string_view path) const;  // a missing one is logged
  template <class T>
  Ref<T> GetItem(std::string_view path) const {
    Ref<Node> item = GetItem(path);
    Ref<T> found = item ? item->Get<T>() : nullptr;
    if (item && !found) LogMissing(path);
    return found;
  }
  Ref<Button> BindButton(std::string_view path, std::function<void()> action) const;  // its only listener

 private:
  void LogMissing(std::string_view path) const;
  Ref<Node> node_;
};

}  // namespace Vantrel
