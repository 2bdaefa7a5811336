// The shared message or question. Open it with CommonUtils::OpenCommonConfirmWindow, from anywhere.
#pragma once

#include "game/framework/neighbours.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class NoticeController : public UIWindowController {
  DESCRIBED(NoticeController, UIWindowController);

 public:
  static bool IsLockSystemBack();  // the one that shows keeps the back key to itself

  void SetData(NoticeUIData data);

  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void Press(std::function<void()> NoticeUIData::* call, const char* sound);
  NoticeUIData Data;
};

}  // namespace Vantrel
