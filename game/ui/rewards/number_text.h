// A number in a label that counts from one amount to the next.
//
//   coins_.AnimateTo(650, 0.5f);
#pragma once

#include <functional>
#include <string>

#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace engine {
class Label;
}

namespace Vantrel {
using namespace engine;

class UINumberText {
 public:
  UINumberText() = default;
  UINumberText(const Ref<Label>& label, std::string format = "{0}");  // a missing label shows nothing

  int Current() const { return current_; }
  void SetCurrent(int number);  // at once
  // In even steps, from the number that it shows. `onFinish` always comes unless the next count or the label's end is first.
  // `onValueChange` hears each number on the way once the next one shows, but never 0.
  void AnimateTo(int number, float seconds, std::function<void()> onFinish = nullptr,
                 std::function<void(std::int64_t)> onValueChange = nullptr);
  bool IsAnimating() const { return count_ && count_->Playing(); }
  const Ref<Label>& GetText() const { return label_; }

 private:
  Ref<Label> label_;
  std::string format_;
  int current_ = 0;
  Ref<Tween> count_;
};

}  // namespace Vantrel
