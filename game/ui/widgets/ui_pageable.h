// Makes pages of a ScrollView that goes sideways: a drag turns one of them, a short one none. No
// window has pages yet.
//
//   pages->Init(5, 0);
//   pages->pageChanged.Add({this, &Album::ShowDots});
#pragma once

#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/scroll_view.h"

namespace Vantrel {
using namespace engine;

class UIPageable : public Component {
  DESCRIBED(UIPageable, Component);
  FIELD(float, DragMaxDeltaOfScreen, 0.3f);  // share of a page that a drag has to go to turn it

 public:
  Signal<int> pageChanged;  // when the new page has come to rest

  void Init(int pages, int first);                 // as wide as the view
  void Init(std::vector<float> places, int first);  // where the list stands for each, 0 .. 1
  void GotoPage(int page);
  int Page() const { return page_; }
  bool Moving() const { return dragged_ || (glide_ && glide_->Playing()); }

  void OnLateFrame() override;
  void ForgetListeners() override { pageChanged.Clear(); }

 private:
  Ref<ScrollView> view_;
  Ref<Tween> glide_;
  std::vector<float> places_;
  int page_ = 0;
  bool dragged_ = false;
  float dragFrom_ = 0;
};

}  // namespace Vantrel
