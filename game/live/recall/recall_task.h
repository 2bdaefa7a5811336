// A task for each day, and what it brings. A task that is done pays as soon as the window opens.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UIRecallTask : public UIWindowController {
  DESCRIBED(UIRecallTask, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventRecall/UIRecallTask", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;
  void Tick(float) override;

 private:
  void Refresh();
  void ShowDay(int day);
  void ShowTip(int day);
  void ShowProgress(float share);
  Routine<> ShowNews();  // since it was open last
  void LeadOn();  // to another window, which sends the chain of due ones on
  Ref<Node> DayCell(int day) const;
  bool canClick_ = false, leadsOn_ = false;
};

}  // namespace Vantrel
