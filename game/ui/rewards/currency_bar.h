// Coins, diamonds and, where there is room, energy at the top of a window:
//
//   Currencies use=UI/HotelUI/CurrencyBar pin=TopLeft
//
// It follows what the player has, and leads to the store.
#pragma once

#include "engine/ui/image.h"
#include "game/framework/events.h"
#include "game/ui/rewards/number_text.h"

namespace Vantrel {

class UICurrencyController : public Component {
  DESCRIBED(UICurrencyController, Component);
  FIELD(bool, receivesRewards);  // rewards fly to it: the main screen's, and that of a window over it which gives some

 public:
  static Ref<UICurrencyController> OfMainScreen();  // empty while there is none

  void UpdateCoin();
  void CountCoins();                // to what the player has
  void UpdateDiamond();
  void ResetEnergyUI();

  void SetGoldNum(int number);      // for windows that count coins up themselves; RemoveGoldListener first
  void AddGoldNumAni(int more);     // counts up
  void AddDiamondNumAni(int more);
  void RemoveGoldListener();

  void RefreshWorldCoin();          // another world has another coin
  void SetCoinSprite(const Picture& sprite);
  void HideShopButton();            // in the shop itself

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame(float seconds) override;
  void OnDestroy() override { listeners_.RemoveAll(); }

 private:
  void Receive();
  void BindClick(std::string_view path, void (UICurrencyController::*action)());
  void SetText(std::string_view path, const std::string& text);
  void Show(std::string_view path, bool shown);
  void ShowPlus(const std::string& counter, std::string_view text, bool shown);
  void OnGold(int, int, int) { UpdateCoin(); }
  void OnDiamond(int, int) { UpdateDiamond(); }
  void OnEnergy(bool, int, int);
  void OpenShop();
  void OnClickLife();
  EventListeners listeners_;
  Weak<UICurrencyController> before_;  // that received rewards before this one
  bool hasEnergy_ = false;
  Vec3 besidePlus_;  // where a counter with one has its text
  float untilRefresh_ = 0;
};

// "120:00" for two hours
std::string CountdownText(std::int64_t milliseconds);

}  // namespace Vantrel
