#include "game/store/hotel_bundle_model.h"

#include "game/config/hotel_config_manager.h"

namespace Vantrel {

const Config::HotelBundleConfig* HotelBundleModel::GetBundleByShopID(int shopItemId) const {
  for (const Config::HotelBundleConfig& bundle : Config::HotelConfigManager::Instance().HotelBundleConfigs)
    if (bundle.ShopItemId == shopItemId) return &bundle;
  return nullptr;
}

template class Manager<HotelBundleModel>;

}  // namespace Vantrel
