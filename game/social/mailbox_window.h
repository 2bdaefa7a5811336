// The mailbox: letters from the team in one tab, in the other what friends have sent and ask for.
#pragma once

#include <optional>
#include <string>

#include "game/social/mailbox_rows.h"
#include "game/ui/widgets/ui_list.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class FBMailBoxController : public UIWindowController {
  DESCRIBED(FBMailBoxController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/FBMailBox"};
  enum MailType { System = 1, Friend = 2 };

  void Show(MailType tab = System);
  void SelectTab(MailType tab);
  void Refresh();  // its rows, from the model

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void OnReloadWindow() override { Refresh(); }  // the player may have connected his account
  void Tick(float) override;

 private:
  void RefreshMessageMark();
  template <class Rows>
  void Remove(MailType tab, Rows& rows, const std::string& id);

  int tab_ = 0;  // a MailType, once one is chosen
  std::optional<UIList<LetterRow, std::string>> letters_;  // by their ids
  std::optional<UIList<GiftRow, std::string>> gifts_;
};

}  // namespace Vantrel
