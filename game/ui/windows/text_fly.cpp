#include <cmath>

#include "engine/base/clock.h"
#include "engine/ui/label.h"
#include "game/ui/windows/system_windows.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

COMPONENT(UIPublicTextFlyController);

constexpr int kMostTexts = 10;  // of one window: more at once nobody reads
constexpr float kBetween = 8, kPush = 18;  // units; share of the way, a second
constexpr double kQuiet = 5;    // seconds after which it closes

void UIPublicTextFlyController::Show(const std::string& text) {
  Ref<Node> pattern = GetItem("Animator");
  if (!pattern || shown_ >= kMostTexts) return;
  UIRoot::Instance().KeepOnTop(node, WindowLayer::Notice);
  Ref<Node> flying = pattern->Clone(node);
  ++shown_;
  if (Ref<Label> label = flying->Find<Label>("Hint/Text")) label->SetTerm(text);
  flying->SetActive(true);
  close_.Stop();
  close_ = StartRoutine(CloseAfterQuiet());
}

// A new one pushes the older ones up.
void UIPublicTextFlyController::Tick(float) {
  const auto& hints = node->Children();
  float y = hints[0]->position.y;  // the pattern's
  for (std::size_t i = hints.size() - 1; i > 0; --i) {
    hints[i]->position.y = Lerp(hints[i]->position.y, y, 1 - std::exp(-kPush * Time().unscaledDelta));
    y += hints[i]->Find("Hint")->Size().y + kBetween;
  }
}

Routine<> UIPublicTextFlyController::CloseAfterQuiet() {
  co_await RealSeconds(kQuiet);
  CloseWindowWithinUIMgr(true);
}

}  // namespace Vantrel
