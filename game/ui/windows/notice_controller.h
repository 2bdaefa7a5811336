// The shared message or question. Open it with OpenCommonConfirmWindow, from anywhere.
#pragma once

#include <deque>

#include "game/framework/neighbours.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class NoticeController : public UIWindowController {
  DESCRIBED(NoticeController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/Notice", UIWindowType::PopupTip};
  static bool IsLockSystemBack();  // the one that shows keeps the back key to itself

  void PrivateAwake() override;
  void Show(NoticeUIData data);  // after the one that must be answered
  void OnCloseWindow(bool) override;

 private:
  void Press(std::function<void()> NoticeUIData::* call, const char* sound);
  NoticeUIData data_;
  std::deque<NoticeUIData> waiting_;
};

}  // namespace Vantrel
