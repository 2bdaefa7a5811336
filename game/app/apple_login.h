// Where the system has Sign in with Apple: the player connects his progress with that or with Facebook.
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class AppleLoginController : public UIWindowController {
  DESCRIBED(AppleLoginController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/AppleLogin", UIWindowType::PopupTip};
  static Ref<AppleLoginController> Open();
  void InitFromLogin() { fromLogin_ = true; }  // stays open for the other account
  void InitInGame() { fromLogin_ = false; }
  void ResetUI();

  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void ShowAccount(const char* button, const char* text, const char* award, bool isBound, const char* term);
  void OnClickFacebook();
  void OnClickApple();
  void OnBound(const char* button);
  void OnCloseClick();
  static void SendLoginEvent();
  bool fromLogin_ = false;
};

}  // namespace Vantrel
