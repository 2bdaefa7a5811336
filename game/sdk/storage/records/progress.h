// Difficulty, returning players, privilege cards, the card gallery, energy and upgrades.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

using StorageEnergy = StorageAmount;

class StorageGalleryCard : public StorageBase {
  PROFILE_RECORD(StorageGalleryCard);
  STORED(int, CardId, SaveNow);
  STORED(bool, HasShownNewFlag);
};

class StorageGalleryReward : public StorageBase {
  PROFILE_RECORD(StorageGalleryReward);
  STORED(int, RewardId, SaveNow);
  STORED(int, Target, SaveNow);
};

class StorageGallery : public StorageBase {
  PROFILE_RECORD(StorageGallery);
  STORED_MAP(int, StorageGalleryCard, CardsDict, SaveNow);
  STORED(int, LottryCount, SaveNow);
  STORED_MAP(int, StorageGalleryReward, RewardsDict, SaveNow);
  STORED_LIST(int, CardBagNewPlayer, SaveNow);
  STORED_LIST(int, PuzzleCompletedAnimations);
  STORED_MAP(int, StorageGalleryCard, ActivityCardsDict, SaveNow);
};

class StorageDynamicDifficulty : public StorageBase {
  PROFILE_RECORD(StorageDynamicDifficulty);
  STORED_MAP(int, float, LastLevelExpression);
  STORED(int, ChangeLevel);
  STORED(int, LastDifficulty);
  STORED(int, CurrentDifficulty);
};

class StorageEventPrivilegeCard : public StorageBase {
  PROFILE_RECORD(StorageEventPrivilegeCard);
  STORED(std::uint64_t, TaskPopTime);            // ms of the server's clock
  STORED(std::uint64_t, MonthlyCardBuyTime);     // ms of the server's clock
  STORED(std::uint64_t, MonthlyCardRewardTime);  // ms of the server's clock
  STORED(std::uint64_t, PermanentCardBuyTime);
  STORED(std::uint64_t, PermanentCardRewardTime);
};

class StorageEventRecallTask : public StorageBase {
  PROFILE_RECORD(StorageEventRecallTask);
  STORED(std::uint64_t, TaskStartTime);
  STORED(std::uint64_t, TaskFinishTime);  // ms of the server's clock
  STORED(int, TaskProgressViewed);
  STORED(int, TaskProgressViewed2);
  STORED(int, TaskProgress);
};

class StorageEventRecall : public StorageBase {
  PROFILE_RECORD(StorageEventRecall);
  STORED(std::uint64_t, OpenTime);        // ms of the server's clock
  STORED(std::uint64_t, LoginBonusTime);  // ms of the server's clock
  STORED(int, LoginBonusTimes);
  STORED(std::uint64_t, TaskPopTime);  // ms of the server's clock
  STORED_MAP(int, StorageEventRecallTask, Tasks);
  STORED(std::uint64_t, BundleBuyTime);
  STORED(int, BundleBuyTimes);
};

class StorageCookAchievement : public StorageBase {
  PROFILE_RECORD(StorageCookAchievement);
  STORED(int, AchievementProgress);
  STORED(bool, AnimationPlayed);
  STORED(int, CurrentStar);
};

class StorageCookLevelResult : public StorageBase {
  PROFILE_RECORD(StorageCookLevelResult);
  STORED(bool, Success);
  STORED(int, Score);
  STORED(int, BonusDiamond);
  STORED(bool, FragmentCollected);
};

class StorageCookUpgradeData : public StorageBase {
  PROFILE_RECORD(StorageCookUpgradeData);
  STORED(int, Mapid);
  STORED_MAP(std::string, int, UpgradeLevels);
  STORED_MAP(std::string, bool, NewUpgradeIntroduce);
  STORED_MAP(std::string, int, UpgradingLevels);
  STORED_MAP(std::string, StorageCookLevelResult, LevelResults);
  STORED_MAP(std::string, int, LevelEnterTime);
  STORED_MAP(std::string, int, FoodCount);
  STORED(bool, Usable);
  STORED_MAP(std::string, bool, FoodGuide);
};

class StorageCookUpgrade : public StorageBase {
  PROFILE_RECORD(StorageCookUpgrade);
  STORED_MAP(std::string, StorageCookUpgradeData, MapUpgradeData);
  STORED_LIST(int, MapUnlockOrder);
};

}  // namespace Vantrel
