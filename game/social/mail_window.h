// One letter: its text, its picture, what lies in it, and the button that takes that or leads to the letter's link.
#pragma once

#include "game/social/mail_model.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class MailController : public UIWindowController {
  DESCRIBED(MailController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/Mail", UIWindowType::PopupTip};
  void Show(const std::string& mailId);
  std::string MailId() const;  // "": none
  void PrivateAwake() override;
  void OnDestroy() override;

 private:
  void ShowPicture(const std::string& url);
  void ShowRewards();
  void OnOk();
  void Leave();
  MailModel::SystemMail mail_;
  bool isClaiming_ = false;
};

std::string LeftUntil(std::int64_t expire);  // "Ends in 1 d 12 h", "Ends in 01:30"; "" when it is over

}  // namespace Vantrel
