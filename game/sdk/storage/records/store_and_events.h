// Purchases and user groups.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

class StorageStoreSaleItem : public StorageBase {
  PROFILE_RECORD(StorageStoreSaleItem);
  STORED(int, BuyCount);
  STORED(bool, IsClaimCard);
  STORED(bool, IsIgnoreOpenType);
  STORED(int, SpinRewardId);
};

class StorageStoreSale : public StorageBase {
  PROFILE_RECORD(StorageStoreSale);
  STORED_MAP(std::string, StorageStoreSaleItem, BuyInfo);
};

class StorageStoreItem : public StorageBase {
  PROFILE_RECORD(StorageStoreItem);
  STORED(std::int64_t, BuyTime);  // ms since 1970
  STORED(int, BuyCount);
};

class StorageUserGroup : public StorageBase {
  PROFILE_RECORD(StorageUserGroup);
  STORED_LIST(int, BundleXmas, SaveNow);
  STORED_MAP(std::string, std::string, CacheConfig, SaveNow);
};

}  // namespace Vantrel
