// Small windows that sell for diamonds what the player lacks right now.
#pragma once

#include <functional>

#include "game/bi/item_change.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class PurchaseItemController : public UIWindowController {  // boosters, second chances
  DESCRIBED(PurchaseItemController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/PurchaseItem", UIWindowType::PopupTip};
  void Show(int itemId, int missing = 0);
  void PrivateAwake() override;
  void OnCloseWindow(bool) override;

 protected:
  void Fill(int itemId, int count);
  void Buy();
  void Leave();
  void Receive(int count, ItemChangeReason reason, const Ref<Node>& counter = nullptr);  // flies there; nullptr: to its usual one
  int item_ = 0, count_ = 0, price_ = 0;

 private:
  void SendAside(const Ref<UIWindow>& asker);  // one window at a time
  void CallBack();
  std::vector<Weak<UIWindow>> aside_;
};

class HotelPurchaseLifeController : public PurchaseItemController {  // energy, also for a video
  DESCRIBED(HotelPurchaseLifeController, PurchaseItemController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/PurchaseLife", UIWindowType::PopupTip};
  static constexpr int kLife = 110;
  void Show();
  void PrivateAwake() override;
  void Tick(float seconds) override;

 private:
  void OfferVideo(bool isThere);
  void WatchVideo();
  float untilLook_ = 0;
};

class ResourcesNotEnoughUIController : public UIWindowController {  // the coins that an upgrade lacks
  DESCRIBED(ResourcesNotEnoughUIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/ResourcesNotEnoughUI", UIWindowType::PopupTip};
  void Show(int needCoin, std::function<void()> bought);
  void PrivateAwake() override;

 private:
  void Buy();
  int coins_ = 0, price_ = 0;
  std::function<void()> bought_;
};

}  // namespace Vantrel
