// What players are told about the pass: how it works, and that they have got a level further.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class BattlePassMainHelpController : public UIWindowController {
  DESCRIBED(BattlePassMainHelpController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassMainHelp", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
};

class BattlePassExpHelpController : public UIWindowController {  // where coins come from
  DESCRIBED(BattlePassExpHelpController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassExpHelp", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
};

class BattlePassLevelUpController : public UIWindowController {  // goes by itself
  DESCRIBED(BattlePassLevelUpController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassLevelUp", UIWindowType::PopupTip};
  void Show(int level);
  void PrivateAwake() override;

 private:
  void Close();
  bool closes_ = false;
};

}  // namespace Vantrel
