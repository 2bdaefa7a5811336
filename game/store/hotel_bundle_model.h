// What bundles hold.
#pragma once

#include "game/config/rows/shop_rows.h"
#include "game/framework/manager.h"

namespace Vantrel {

class HotelBundleModel : public Manager<HotelBundleModel> {
 public:
  const Config::HotelBundleConfig* GetBundleByShopID(int shopID) const;  // the first that the row sells; nullptr: none
};

extern template class Manager<HotelBundleModel>;

}  // namespace Vantrel
