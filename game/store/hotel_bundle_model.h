// The contents of bundles.
#pragma once

#include "game/config/rows/shop_rows.h"
#include "game/framework/manager.h"

namespace Vantrel {

class HotelBundleModel : public Manager<HotelBundleModel> {
 public:
  const Config::HotelBundleConfig* GetBundleByShopID(int shopItemId) const;  // nullptr: the shop row sells no bundle
};

extern template class Manager<HotelBundleModel>;

}  // namespace Vantrel
