// Beside a ScrollView whose content is a row or column of a few cells: it comes to rest at a cell, cells that the view cuts fade, and
// two buttons lead to its ends while something lies there.
//
//   Events size=110,400 + ScrollView content=Cells + ScrollViewExtension PreviousButton=Up NextButton=Down ScrollOffset=1
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/scroll_view.h"

namespace engine {
class Button;
}  // namespace engine

namespace Vantrel {
using namespace engine;

class ScrollViewExtension : public Component {
  DESCRIBED(ScrollViewExtension, Component);
  FIELD(Ref<Button>, PreviousButton);  // shown while cells lie before the view
  FIELD(Ref<Button>, NextButton);  // and behind it
  FIELD(float, ScrollOffset, 10);  // what stays free between the view's beginning and the cell that it rests at

 public:
  void ScrollTo(int index, float seconds, float offset);  // of the cells that are shown, as far as the ends allow
  void CheckSnap();  // glides to the nearest cell

  void OnFirstFrame() override;
  void OnLateFrame() override;

 private:
  struct Span {
    float from, to;  // from the content's beginning
  };
  Span SpanOf(const Node& cell) const;
  float Scrolled() const;
  void SetScrolled(float units);
  float Hidden() const;  // how far it can be scrolled
  std::vector<Ref<Node>> Cells() const;
  void ShowWhatIsCut();

  Ref<ScrollView> view_;
  Ref<Tween> move_;
  bool snaps_ = false;  // a drag has ended, and it still glides
};

}  // namespace Vantrel
