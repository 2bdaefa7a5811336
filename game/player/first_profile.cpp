#include "game/player/first_profile.h"

#include "engine/base/clock.h"
#include "game/config/hotel_config_manager.h"
#include "game/player/hotel_coin_model.h"
#include "game/player/hotel_diamond_model.h"
#include "game/player/hotel_energy_model.h"
#include "game/player/hotel_item_model.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

void SeedFirstProfile() {
  const Config::HotelConfigManager& tables = Config::HotelConfigManager::Instance();
  if (!tables.HotelGlobalConfig) return;  // next time, then
  StorageManager::Instance().RunOnce([&] {
    HotelDiamondModel::Instance().SetDiamondNumber(tables.HotelGlobalConfig->GemInitialAmount);
    HotelCoinModel::Instance().SetCoin(tables.HotelGlobalConfig->CoinInitialAmount);
    HotelEnergyModel::Instance().SetEnergy(tables.HotelGlobalConfig->MaxUserEnergy);
    HotelEnergyModel::Instance().StorageAutoAddEnergyTime(Time().UtcMillis());
    for (const Config::HotelItemConfig& item : tables.HotelItemConfigs)
      HotelItemModel::Instance().AddItem(item.Id, item.InitAmount, ItemChangeReason::CreateProfile);
    StorageManager::Instance().GetStorage<StorageHotel>().SetIsNewPirce(true);
  });
}

}  // namespace Vantrel
