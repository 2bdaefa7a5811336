// Records of prompts, promotions and sales that the profile format shares with an older cooking game. This game uses only
// StorageCookLikeUs. The others are loaded and saved unchanged.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

class StorageCookLikeUs : public StorageBase {
  DESCRIBED(StorageCookLikeUs);
  STORED(bool, IsLiked);
  STORED(std::int64_t, Dt);  // when the player was last asked, in ms since 1970
};

class StorageCookPromotion : public StorageBase {
  DESCRIBED(StorageCookPromotion);
  STORED(int, WatchCount);
  STORED(std::int64_t, LastEnergyWatchTime);
  STORED(std::int64_t, LastWatchTime);
};

class StorageCookRateUs : public StorageBase {
  DESCRIBED(StorageCookRateUs);
  STORED(bool, Finished);
  STORED(std::int64_t, LastPopUpTime);
  STORED(int, PopTimesiOS);
  STORED(std::int64_t, LastPopiOSTime);
};

class StorageCookSale : public StorageBase {
  DESCRIBED(StorageCookSale);
  STORED(int, BuyCount, SaveNow);
  STORED(std::int64_t, LastPopTime);
  STORED(bool, IsIgnoreOpenType);
};

class StorageCookSpecialOfferSale : public StorageBase {
  DESCRIBED(StorageCookSpecialOfferSale);
  STORED(int, BuyCount, SaveNow);
  STORED(std::int64_t, LastPopTime);
  STORED(bool, IsIgnoreOpenType);
};

}  // namespace Vantrel
