// More for a ScrollView: a way to its children, taps on what lies on it, and cells that share what they show.
// No list of the game needs them yet.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/node.h"
#include "engine/ui/scroll_view.h"

namespace Vantrel {
using namespace engine;

// Beside a ScrollView: brings one of its children into the middle, as far as the ends allow.
class ScrollRectNavigation : public Component {
  DESCRIBED(ScrollRectNavigation, Component);

 public:
  void FocusOnItem(const Ref<Node>& target) { View()->JumpTo(target); }
  void ScrollToItem(const Ref<Node>& target, float seconds);
  Vec2 GetNewNormalizePosition(const Ref<Node>& target) const { return View()->PlaceOf(target); }
  static Vec2 GetWidgetWorldPoint(const Ref<Node>& target);  // its middle
  static Vec2 GetWorldPointInWidget(const Ref<Node>& target, Vec2 world) { return target->FromWorld(world); }

 private:
  Ref<ScrollView> View() const;
  Ref<Tween> move_;
};

// An area that shows nothing. A tap on a QuennetScrollView clicks all of them under the finger, also below other things.
class QuennetEmptyButton : public Component, public RayTarget {
  DESCRIBED(QuennetEmptyButton, Component);

 public:
  Signal<> OnPointClick;
  void OnClick() const { OnPointClick(); }
  void ForgetListeners() override { OnPointClick.Clear(); }
  bool CatchesRays() const override { return true; }
};

class QuennetScrollView : public ScrollView {
  DESCRIBED(QuennetScrollView, ScrollView);

 public:
  bool IsTouched = false;
  Vec2 LastTouchPoint;            // pixels
  std::int64_t LastDownTime = 0;  // milliseconds since 1970, UTC
  Signal<> OnTapScreen;           // a finger comes down

  void ForgetListeners() override;
  unsigned Handles() const override { return ScrollView::Handles() | PointerDown | PointerUp; }
  void OnPointer(PointerEvent& event) override;
};

// A cell of a list that has something to show only within a part of the world. Cells with the same pattern pass its copies on.
class UIReuseable : public Component {
  DESCRIBED(UIReuseable, Component);

 public:
  using Fill = std::function<void(const Ref<Node>& child)>;
  void Init(Ref<Node> pattern, Box available, Fill fill);  // `fill` makes a copy show what belongs to this cell
  static void ClearPool();                                 // of all lists; what is shown stays

  void OnFrame(float seconds) override;

 private:
  Ref<Node> TakeChild() const;
  void PassOn();
  Ref<Node> pattern_, child_;
  Box available_;
  Fill fill_;
  float wait_ = 0.1f;  // seconds until it first looks: by then the list has laid out its cells
};

}  // namespace Vantrel
