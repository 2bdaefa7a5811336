#include "game/ui/rewards/number_text.h"

#include "engine/base/format.h"
#include "engine/ui/label.h"

namespace Vantrel {

UINumberText::UINumberText(const Ref<Label>& label, std::string format) : label_(label), format_(std::move(format)) {}

void UINumberText::SetCurrent(int number) {
  current_ = number;
  if (label_) label_->SetText(Format(format_, number));
}

void UINumberText::AnimateTo(int number, float seconds, std::function<void()> onFinish) {
  if (count_) count_->Kill();
  count_ = nullptr;
  if (!label_ || seconds <= 0 || number == current_) {
    SetCurrent(number);
    if (onFinish) onFinish();
    return;
  }
  count_ = MakeTween(label_, seconds, nullptr, [this, first = current_, number](float t) {
    SetCurrent(t == 1 ? number : static_cast<int>(Lerp<double>(first, number, t)));
  });
  count_->SetEase(Ease::Linear)->OnDone(std::move(onFinish));
}

}  // namespace Vantrel
