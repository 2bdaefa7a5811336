// Purchases and user groups.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

// What the player bought of one item in one sale.
class StorageStoreSaleItem : public StorageBase {
  DESCRIBED(StorageStoreSaleItem);
  STORED(int, BuyCount);
  STORED(bool, IsClaimCard);  // the free item of a sale such as "buy two, get one free" was claimed
  STORED(bool, IsIgnoreOpenType);
  STORED(int, SpinRewardId);
};

class StorageStoreSale : public StorageBase {
  DESCRIBED(StorageStoreSale);
  STORED_MAP(std::string, StorageStoreSaleItem, BuyInfo);  // by the id of the sale
};

class StorageStoreItem : public StorageBase {
  DESCRIBED(StorageStoreItem);
  STORED(std::int64_t, BuyTime);  // the last purchase, in ms since 1970
  STORED(int, BuyCount);          // on the day of BuyTime
};

class StorageUserGroup : public StorageBase {
  DESCRIBED(StorageUserGroup);
  STORED_LIST(int, BundleXmas, SaveNow);
  // The settings that were chosen for the player's group: JSON by module, such as "Recall".
  STORED_MAP(std::string, std::string, CacheConfig, SaveNow);
};

}  // namespace Vantrel
