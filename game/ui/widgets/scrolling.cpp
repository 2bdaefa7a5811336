#include "game/ui/widgets/scrolling.h"

#include <algorithm>
#include <vector>

#include "engine/base/clock.h"
#include "engine/scene/component_class.h"

namespace Vantrel {

COMPONENT(ScrollRectNavigation);
COMPONENT(QuennetEmptyButton);
COMPONENT(QuennetScrollView);
COMPONENT(UIReuseable);

// ---- to a child

Ref<ScrollView> ScrollRectNavigation::View() const { return node->Get<ScrollView>(); }

void ScrollRectNavigation::ScrollToItem(const Ref<Node>& target, float seconds) {
  if (move_) move_->Kill();
  move_ = View()->GlideTo(target, seconds);
}

Vec2 ScrollRectNavigation::GetWidgetWorldPoint(const Ref<Node>& target) { return target->ToWorld(target->Rectangle().centre()); }

// ---- taps

constexpr std::int64_t kMinTapTime = 50;  // milliseconds
constexpr float kTapReach = 120;          // pixels

void QuennetScrollView::ForgetListeners() {
  ScrollView::ForgetListeners();
  OnTapScreen.Clear();
}

void QuennetScrollView::OnPointer(PointerEvent& event) {
  ScrollView::OnPointer(event);
  if (event.kind == PointerDown) {
    IsTouched = true;
    LastTouchPoint = event.screen;
    LastDownTime = Time().UtcMillis();
    OnTapScreen();
  } else if (event.kind == PointerUp) {
    IsTouched = false;
    const std::int64_t beyondSeconds = (Time().UtcMillis() - LastDownTime) % 1000;  // whole ones don't count
    if (beyondSeconds < kMinTapTime || (event.screen - LastTouchPoint).Length() >= kTapReach) return;
    for (const Ref<Node>& hit : CastRay(event.screen))
      if (Ref<QuennetEmptyButton> button = hit->Get<QuennetEmptyButton>()) button->OnClick();
  }
}

// ---- shared cells

struct Spare {
  Ref<Node> pattern, child;
};
static std::vector<Spare> g_spare;  // hidden where they were last shown until a cell takes them

void UIReuseable::ClearPool() {
  for (const Spare& spare : g_spare) spare.child->Destroy();
  g_spare.clear();
}

void UIReuseable::Init(Ref<Node> pattern, Box available, Fill fill) {
  if (child_) PassOn();
  pattern_ = std::move(pattern);
  available_ = available;
  fill_ = std::move(fill);
}

void UIReuseable::OnFrame(float seconds) {
  if (!pattern_ || (wait_ -= seconds) > 0) return;
  const bool within = available_.Contains(node->WorldPosition());
  if (within == static_cast<bool>(child_)) return;
  if (!within) return PassOn();
  child_ = TakeChild();
  if (fill_) fill_(child_);
}

void UIReuseable::PassOn() {
  child_->SetActive(false);
  g_spare.push_back({pattern_, std::exchange(child_, nullptr)});
}

Ref<Node> UIReuseable::TakeChild() const {
  std::erase_if(g_spare, [](const Spare& spare) { return !spare.child; });  // gone with their windows
  auto spare = std::find_if(g_spare.rbegin(), g_spare.rend(), [this](const Spare& s) { return s.pattern == pattern_; });
  Ref<Node> child;
  if (spare == g_spare.rend()) {
    child = pattern_->Clone(node);
  } else {
    child = spare->child;
    g_spare.erase(std::next(spare).base());
    child->SetParent(node, false);
  }
  child->SetActive(true);
  child->anchorMin = child->anchorMax = {0.5f, 0.5f};
  child->size = node->Size();
  child->SetLocalPosition({});
  return child;
}

}  // namespace Vantrel
