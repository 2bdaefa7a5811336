#include "engine/ui/label.h"
#include "game/ui/windows/system_windows.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

COMPONENT(UIPublicTextFlyController);

constexpr int kMostTexts = 10;  // of one window: more at once nobody reads
constexpr int kRows = 4;        // below each other
constexpr float kRowHeight = 96;  // of two lines
constexpr double kQuiet = 5;    // seconds after which it closes

void UIPublicTextFlyController::Show(const std::string& text) {
  Ref<Node> pattern = GetItem("Animator");
  if (!pattern || shown_ >= kMostTexts) return;
  UIRoot::Instance().KeepOnTop(node, WindowLayer::Notice);
  Ref<Node> flying = pattern->Clone(node);
  flying->position.y -= kRowHeight * static_cast<float>(shown_++ % kRows);
  if (Ref<Label> label = flying->Find<Label>("Hint/Text")) label->SetTerm(text);
  flying->SetActive(true);
  close_.Stop();
  close_ = StartRoutine(CloseAfterQuiet());
}

Routine<> UIPublicTextFlyController::CloseAfterQuiet() {
  co_await RealSeconds(kQuiet);
  CloseWindowWithinUIMgr(true);
}

}  // namespace Vantrel
