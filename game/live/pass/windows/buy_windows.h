// What the pass sells. Whatever is bought is in the pass before these windows hear of it.
#pragma once

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace Config {
struct BattlePassBundlesConfig;
}

class BattlePassBuyController : public UIWindowController {  // the golden ticket
  DESCRIBED(BattlePassBuyController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassPurchaseUI", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
};

class BattlePassLevelUpBuyController : public UIWindowController {  // levels, below the bar of the main window
  DESCRIBED(BattlePassLevelUpBuyController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassLevelUpBuy", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void ShowOffers();
  const Config::BattlePassBundlesConfig* OfferAt(int place) const;
};

// Coins, and the ticket for who lacks it, in the last days. Once in a player's life.
struct BattlePassGiftBagModel {
  static bool EnableGiftBag();
  static bool ShowGiftButton();
  static const Config::BattlePassBundlesConfig* Offer();  // nullptr: none fits
  static void Buy();
  static void OnPurchased(int shopItem);
  static inline int purchasing = 0;  // the shop row; the payment may take longer than the window is open
};

class BattlePassGiftBagUIController : public UIWindowController {
  DESCRIBED(BattlePassGiftBagUIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"BattlePass/BattlePassGiftBagUI"};
  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void Tick(float seconds) override;

 private:
  float sinceTime_ = 1;
};

}  // namespace Vantrel
