// A shop row on special terms for a time.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

ENUM(StoreSaleGemType, Normal,  // no sale
     HandselMultiples,
     SecondDiscount,  // Data3 is the row that is bought instead, for Data2 percent less
     BuyGetFree,      // after Data1 purchases it comes Data2 times free
     BuyGetSpin);
enum class StoreSaleGemDisplayStyle { None, Button, RedPoint };

struct StoreSaleConfig {
  int ShopItemId = 0;
  int StoreSaleData1 = 0, StoreSaleData2 = 0, StoreSaleData3 = 0;
  enum StoreSaleGemDisplayStyle StoreSaleGemDisplayStyle = StoreSaleGemDisplayStyle::None;
  std::string Config, OpenType, OpenTypeParam;
  std::string StoreSaleInsId;  // purchases are counted under it
  std::int64_t StartTime = 0, EndTime = 0;  // ms since 1970
  bool ManualEnd = false;
  StoreSaleGemType kind = StoreSaleGemType::Normal;

  StoreSaleGemType StoreSaleType() const { return GetStoreSaleType(false); }  // Normal while it doesn't hold
  StoreSaleGemType GetStoreSaleType(bool ignoreEndTime) const;
};

}  // namespace Vantrel
