#include "game/ui/widgets/scroll_view_extension.h"

#include <algorithm>

#include "engine/graphics/canvas.h"
#include "engine/scene/component_class.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"

namespace Vantrel {

COMPONENT(ScrollViewExtension);

constexpr float kSettles = 0.1f;  // seconds that each move takes longer than it was asked to

static float Along(const ScrollView& view, Vec2 size) { return view.vertical ? size.y : size.x; }
static float Shown(const ScrollView& view) { return Along(view, (view.viewport ? view.viewport : view.node)->Size()); }

float ScrollViewExtension::Hidden() const { return std::max(0.0f, Along(*view_, view_->content->Size()) - Shown(*view_)); }
float ScrollViewExtension::Scrolled() const {
  Vec2 place = view_->Place();
  return Hidden() * (view_->vertical ? 1 - place.y : place.x);
}
void ScrollViewExtension::SetScrolled(float units) {
  float share = units / std::max(1.0f, Hidden());
  view_->SetPlace(view_->vertical ? Vec2{view_->Place().x, 1 - share} : Vec2{share, view_->Place().y});
}

ScrollViewExtension::Span ScrollViewExtension::SpanOf(const Node& cell) const {
  Box all = view_->content->Rectangle(), own = cell.Rectangle();
  Vec3 at = cell.LocalPosition();
  if (view_->vertical) return {all.max.y - at.y - own.max.y, all.max.y - at.y - own.min.y};
  return {at.x + own.min.x - all.min.x, at.x + own.max.x - all.min.x};
}

std::vector<Ref<Node>> ScrollViewExtension::Cells() const {
  std::vector<Ref<Node>> cells;
  for (const Ref<Node>& cell : view_->content->Children())
    if (cell && cell->Active()) cells.push_back(cell);
  return cells;
}

void ScrollViewExtension::OnFirstFrame() {
  view_ = node->Get<ScrollView>();
  if (PreviousButton) PreviousButton->click.Add([this] { ScrollTo(0, 0.1f, ScrollOffset); });
  if (NextButton) NextButton->click.Add([this] { ScrollTo(static_cast<int>(Cells().size()) - 1, 0.1f, ScrollOffset); });
}

void ScrollViewExtension::ScrollTo(int index, float seconds, float offset) {
  if (!view_ || !view_->content) return;
  std::vector<Ref<Node>> cells = Cells();
  if (index < 0 || index >= static_cast<int>(cells.size())) return;
  LayOutNow(view_->node);  // its cells may have come in this frame
  ScrollOffset = offset;
  snaps_ = false;
  if (move_) move_->Kill();
  float to = std::clamp(SpanOf(*cells[static_cast<std::size_t>(index)]).from - offset, 0.0f, Hidden());
  move_ = TweenValue<float>(
      this, [this] { return Scrolled(); }, [this](float units) { SetScrolled(units); }, to, std::max(seconds, 0.01f) + kSettles);
  move_->SetUnscaled();
}

void ScrollViewExtension::CheckSnap() {
  std::vector<Ref<Node>> cells = Cells();
  auto way = [&](const Ref<Node>& cell) {
    return std::abs(std::clamp(SpanOf(*cell).from - ScrollOffset, 0.0f, Hidden()) - Scrolled());
  };
  auto nearest = std::min_element(cells.begin(), cells.end(), [&](auto& a, auto& b) { return way(a) < way(b); });
  if (nearest != cells.end()) ScrollTo(static_cast<int>(nearest - cells.begin()), 0.05f, ScrollOffset);
}

void ScrollViewExtension::OnLateFrame() {
  if (!view_ || !view_->content) return;
  if (view_->Dragging()) {
    if (move_) move_->Kill();
    snaps_ = true;
  } else if (snaps_ && view_->velocity == Vec2()) {
    CheckSnap();
  }
  view_->elastic = Hidden() > 0;
  ShowWhatIsCut();
}

void ScrollViewExtension::ShowWhatIsCut() {
  const float from = Scrolled(), to = from + Shown(*view_);
  bool liesBefore = false, liesBehind = false;
  for (const Ref<Node>& cell : view_->content->Children()) {
    if (!cell || !cell->Active()) continue;
    Span span = SpanOf(*cell);
    liesBefore |= span.from < from - ScrollOffset;
    liesBehind |= span.to > to + ScrollOffset;
    float inside = (std::min(span.to, to) - std::max(span.from, from)) / std::max(1.0f, span.to - span.from);
    float alpha = inside > 0 && inside < 0.99f ? inside : 1;  // also wholly outside: it may come back in one jump
    if (Ref<CanvasGroup> group = alpha < 1 ? cell->GetOrAdd<CanvasGroup>() : cell->Get<CanvasGroup>()) group->alpha = alpha;
  }
  if (PreviousButton) PreviousButton->node->SetActive(liesBefore);
  if (NextButton) NextButton->node->SetActive(liesBehind);
}

}  // namespace Vantrel
