// Prices that are known in US dollars only, in the currency of the player's store. What the store itself tells of a product is better:
// StoreModel::GetLocalizedPriceString.
#pragma once

#include <string>

#include "game/plugins/app_store.h"

namespace Vantrel {

struct IAPUtils {
  static inline std::string DeviceCurrencyCode = "USD", DeviceCurrencySymbol = "US$";
  static inline bool Has_Inited = false;

  static bool CaptureCurrency(const StoreProduct& product);  // the first that has a price tells; whether it is known now
  static double GetLocalizedPrice(double priceInUSD);
  static std::string GetLocalizedPriceString(double priceInUSD);  // "€1,234.50"
};

}  // namespace Vantrel
