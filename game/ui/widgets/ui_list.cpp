#include "game/ui/widgets/ui_list.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/tween.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

namespace Vantrel {

constexpr float kGapSeconds = 0.15f;

static float Along(bool vertical, Vec2 size) { return vertical ? size.y : size.x; }

UIListPlaces::UIListPlaces(const Ref<Node>& scrollView, std::string_view itemPath) {
  view_ = scrollView ? scrollView->Get<ScrollView>() : nullptr;
  Ref<Node> pattern = scrollView ? scrollView->Find(itemPath) : nullptr, content = pattern ? pattern->Parent() : nullptr;
  Ref<LineGroup> line = content ? content->Get<LineGroup>() : nullptr;
  Ref<GridGroup> grid = content ? content->Get<GridGroup>() : nullptr;
  if (!view_ || (!line && !grid)) {
    LogError("UIList: no scroll view, or no row in a group at ", itemPath);
    return;
  }
  pattern_ = pattern;
  pattern_->SetActive(false);
  vertical_ = grid || line->vertical;
  const Padding& padding = grid ? grid->padding : line->padding;
  before_ = vertical_ ? padding.top : padding.left;
  after_ = vertical_ ? padding.bottom : padding.right;
  if (grid) {
    cell_ = grid->cell.y;
    spacing_ = grid->spacing.y;
    column_ = grid->cell.x + grid->spacing.x;
    float room = content->Size().x - padding.left - padding.right;
    columns_ = grid->columns > 0 ? grid->columns : std::max(1, static_cast<int>((room + grid->spacing.x) / column_));
    float left = room - (static_cast<float>(columns_) * column_ - grid->spacing.x);
    firstColumn_ = padding.left + left * 0.5f * static_cast<float>(static_cast<int>(grid->align) % 3);
    pattern_->SetSize(grid->cell);
  } else {
    cell_ = Along(vertical_, line->sizesChildren ? PreferredSizeOf(pattern, content->Size().x) : pattern->Size());
    spacing_ = line->spacing;
  }
  cell_ = std::max(1.0f, cell_);
  for (const Ref<Component>& control : content->Components())
    if (RefCast<LayoutControl>(control)) control->SetEnabled(false);
}

void UIListPlaces::SetCount(int count) {
  count_ = count;
  if (!pattern_) return;
  float length = count ? Start(count - 1) + cell_ + after_ : 0;
  Vec2 size = pattern_->Parent()->Size();
  (vertical_ ? size.y : size.x) = length;
  pattern_->Parent()->SetSize(size);
}

float UIListPlaces::Scrolled() const {
  const Ref<Node> content = pattern_->Parent();
  const Box inside = content->Rectangle(), view = content->Parent()->Rectangle();
  const Vec3 at = content->LocalPosition();
  return vertical_ ? at.y + inside.max.y - view.max.y : view.min.x - at.x - inside.min.x;
}

UIListPlaces::Range UIListPlaces::InView(int more) const {
  if (!pattern_ || !count_) return {0, -1};
  const float from = Scrolled() - before_, view = Along(vertical_, pattern_->Parent()->Parent()->Size());
  auto rowAt = [this](float place) { return static_cast<int>(std::floor(place / (cell_ + spacing_))); };
  return {std::max(0, (rowAt(from) - more) * columns_), std::min(count_ - 1, (rowAt(from + view) + more) * columns_)};
}

Ref<Node> UIListPlaces::MakeRow() const { return pattern_->Clone(pattern_->Parent()); }

void UIListPlaces::Place(Node& row, int index) const {
  auto acrossAt = [this](int i) { return firstColumn_ + static_cast<float>(i % columns_) * column_; };
  const float left =
      gap_ >= 0 && index >= gap_ ? std::max(0.0f, 1 - static_cast<float>(Time().unscaledTime - gapSince_) / kGapSeconds) : 0;
  const float along = std::lerp(Start(index), Start(index + 1), left);
  if (vertical_) {
    row.anchorMin.y = row.anchorMax.y = row.pivot.y = 1;
    row.position.y = -along;
    row.size.y = cell_;
  }
  if (!vertical_ || column_ > 0) {
    row.anchorMin.x = row.anchorMax.x = row.pivot.x = 0;
    row.position.x = vertical_ ? std::lerp(acrossAt(index), acrossAt(index + 1), left) : along;
  }
}

void UIListPlaces::ShrinkAway(const Ref<Node>& row) {
  if (!row) return;
  SetTakesTaps(row, false);  // who would answer them is gone
  const Vec2 size = row->Size();
  row->position.x += (0.5f - row->pivot.x) * size.x;
  row->position.y += (0.5f - row->pivot.y) * size.y;
  row->pivot = {0.5f, 0.5f};
  ScaleTo(row, 0, kGapSeconds)->SetUnscaled()->OnDone([row] { row->Destroy(); });
}
void UIListPlaces::CloseGap(int index) {
  gap_ = gap_ < 0 ? index : std::min(gap_, index);
  gapSince_ = Time().unscaledTime;
}
bool UIListPlaces::ClosesGap() {
  if (gap_ < 0) return false;
  if (Time().unscaledTime - gapSince_ >= kGapSeconds) gap_ = -1;
  return true;
}

float UIListPlaces::DistancePercent(int index) const {
  return 1 - 0.5f * std::abs(Start(index) - Scrolled()) / std::max(1.0f, view_->node->Size().x);
}

void UIListPlaces::ScrollTo(int index) { ScrollTo(Start(std::clamp(index, 0, std::max(0, count_ - 1)))); }
void UIListPlaces::ScrollTo(float position) {
  if (!pattern_) return;
  view_->Stop();
  Ref<Node> content = pattern_->Parent();
  float beyond = Along(vertical_, content->Size()) - Along(vertical_, content->Parent()->Size());
  float by = std::clamp(position, 0.0f, std::max(0.0f, beyond)) - Scrolled();
  (vertical_ ? content->position.y : content->position.x) += vertical_ ? by : -by;
}

}  // namespace Vantrel
