// Purchases, user groups and live events.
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

class StorageActivityValentine : public StorageBase {
  PROFILE_RECORD(StorageActivityValentine);
  STORED(std::int64_t, LastAutoOpenTime);  // ms since 1970
  STORED(int, TokenCount);
  STORED(int, KeysCount);
  STORED(std::int64_t, KeysRewardLoginTime);  // day number
  STORED(std::int64_t, TaskStartTime);        // day number
  STORED(std::int64_t, TaskRewardTime);       // day number
  STORED(int, TaskCountPrev);
  STORED(int, TaskCount);
  STORED_MAP(int, std::int64_t, TileUnlocked);
  STORED(int, TileGemTimes);
  STORED(std::int64_t, RewardGetTime);  // ms since 1970
  STORED(int, BundleBuyTimes);
};

class StorageActivityWinStreak : public StorageBase {
  PROFILE_RECORD(StorageActivityWinStreak);
  STORED(int, WinLevelContinuousAmount);
  STORED(int, WinLevelRewardMax);
  STORED(int, WinLevelReward);
  STORED(std::int64_t, LastAutoOpenTime);  // ms since 1970
};

class StorageBattlePassActivity : public StorageBase {
  PROFILE_RECORD(StorageBattlePassActivity);
  STORED(int, Level);
  STORED(int, Coins);
  STORED(int, TotalCoins);
  STORED(int, GoldenTicketState, SaveNow);
  STORED_LIST(int, ClaimedRewards);
  STORED_LIST(int, ClaimedGoldenRewards);
  STORED(int, NextGoldenChest);
  STORED_LIST(int, Guides);
  STORED_LIST(int, Levels);
  STORED(int, Valid);
  STORED(bool, IsOpenedLoginUI);
  STORED(bool, IsOpenedMainUI);
  STORED(bool, IsOpenedVIPBuyUI);
  STORED(bool, IsBoughtVIP);
  STORED(bool, IsOpenedLevelBuyUI);
  STORED(bool, IsBoughtLevel);
};

class StorageChristmasActivity : public StorageBase {
  PROFILE_RECORD(StorageChristmasActivity);
  STORED_LIST(int, HasBuy);
  STORED_LIST(int, HasGotReward);
  STORED(std::int64_t, LastGetRewardTime);  // ms since 1970
  STORED(std::int64_t, LastAutoOpenTime);   // ms since 1970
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
