// The edges of the screen in the orangery: the eggs that the player has, the way to the pass, and the way home.
#pragma once

#include "game/ui/rewards/number_text.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class EasterMainUIController : public UIWindowController {
  DESCRIBED(EasterMainUIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/EasterMainUI", UIWindowType::Fixed};
  static Ref<EasterMainUIController> I();  // also a hidden one

  void AnimShow(bool shown);  // slides in or out; never in over the pass or the show of a finished room
  void UpdateCurrency();      // the eggs count to what the player has
  Ref<Node> GetCurrencyTransform() const { return GetItem("Currency/EasterEgg/EggIcon"); }
  Ref<Node> BattlePassBtn() const { return GetItem("BattlePassButton"); }
  Ref<Node> GetBattlePassTransform() const { return GetItem("BattlePassButton/Image"); }

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void Tick(float seconds) override;

 private:
  void ShowPassButton();
  UINumberText eggs_;
  bool isShown_ = false;
};

}  // namespace Vantrel
