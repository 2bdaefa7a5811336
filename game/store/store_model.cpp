#include "game/store/store_model.h"

#include "engine/base/text.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/event_names.h"
#include "game/player/hotel_coin_model.h"
#include "game/player/hotel_diamond_model.h"
#include "game/player/hotel_energy_model.h"
#include "game/player/hotel_item_model.h"
#include "game/session/client_mgr.h"
#include "game/store/iap_manager.h"

namespace Vantrel {

static const Config::HotelConfigManager& Tables() { return Config::HotelConfigManager::Instance(); }

const StoreModel::Row* StoreModel::GetShopConfigById(int shopConfigId) const { return Tables().GetShopConfig(shopConfigId); }

void StoreModel::TellCounter(int itemId) {
  const HotelItemModel& items = HotelItemModel::Instance();
  switch (items.GetItemTypeById(itemId)) {
    case eBoosterType::Diamond: return HotelDiamondModel::OnDiamondIncreased(items.ItemNumber(itemId), 0);
    case eBoosterType::Coin:
    case eBoosterType::AutoConvertCoin: {
      const int world = ClientMgr::Instance().CurWorldId();
      Send(EventEnum::CHANGE_GOLD, world, HotelCoinModel::Instance().CoinNumberByWorldId(world), 0);
      return;
    }
    case eBoosterType::Energy:
    case eBoosterType::EnergyInfinite: return HotelEnergyModel::Instance().ClearDisplayEnergyOffset(true);
    default: HotelItemModel::OnItemIncreased(itemId, items.ItemNumber(itemId), 0);
  }
}

Places<eProductType, std::function<bool(const Bought&)>>& StoreModel::Payers() {
  static Places<eProductType, std::function<bool(const Bought&)>> payers;
  return payers;
}

template class Manager<StoreModel>;

}  // namespace Vantrel
