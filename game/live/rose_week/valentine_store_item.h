// The cells of the rose shop: large for outfits, small for everything else. The whole cell is a button.
#pragma once

#include <functional>

#include "game/config/rows/game_rows.h"
#include "game/live/rose_week/valentine_model.h"

namespace Vantrel {

class ValentineStoreItemBase : public Component {
  DESCRIBED(ValentineStoreItemBase, Component);

 public:
  // A tap runs `onBuy`, or `onGray` if the player has too few roses.
  void Init(const Config::HotelItemConfig& item, int itemCount, int itemPrice, std::function<void()> onBuy,
            std::function<void()> onGray);
  virtual void Refresh();
  void OnClickBuy();

 protected:
  virtual void ShowItem(const Config::HotelItemConfig& /*item*/, int /*count*/) {}
  const Config::HotelItemConfig* item_ = nullptr;

 private:
  int price_ = 0;
  std::function<void()> onBuy_, onGray_;
};

class ValentineStoreItemLarge : public ValentineStoreItemBase {
  DESCRIBED(ValentineStoreItemLarge, ValentineStoreItemBase);

 public:
  static Ref<ValentineStoreItemBase> Create(const Ref<Node>& parent);
  void Refresh() override;

 private:
  void ShowItem(const Config::HotelItemConfig& item, int count) override;
};

class ValentineStoreItemSmall : public ValentineStoreItemBase {
  DESCRIBED(ValentineStoreItemSmall, ValentineStoreItemBase);

 public:
  static Ref<ValentineStoreItemBase> Create(const Ref<Node>& parent);

 private:
  void ShowItem(const Config::HotelItemConfig& item, int count) override;
};

}  // namespace Vantrel
