// Difficulty, returning players, privilege cards, the card gallery, energy and upgrades. The game doesn't use all
// fields; the others are loaded and saved unchanged.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

using StorageEnergy = StorageAmount;

class StorageGalleryCard : public StorageBase {
  DESCRIBED(StorageGalleryCard);
  STORED(int, CardId, SaveNow);
  STORED(bool, HasShownNewFlag);
};

class StorageGalleryReward : public StorageBase {
  DESCRIBED(StorageGalleryReward);
  STORED(int, RewardId, SaveNow);
  STORED(int, Target, SaveNow);
};

class StorageGallery : public StorageBase {
  DESCRIBED(StorageGallery);
  STORED_MAP(int, StorageGalleryCard, CardsDict, SaveNow);
  STORED(int, LottryCount, SaveNow);
  STORED_MAP(int, StorageGalleryReward, RewardsDict, SaveNow);
  STORED_LIST(int, CardBagNewPlayer, SaveNow);
  STORED_LIST(int, PuzzleCompletedAnimations);
  STORED_MAP(int, StorageGalleryCard, ActivityCardsDict, SaveNow);
};

class StorageDynamicDifficulty : public StorageBase {
  DESCRIBED(StorageDynamicDifficulty);
  STORED_MAP(int, float, LastLevelExpression);  // how well the player did in the last ten levels, by level
  STORED(int, ChangeLevel);                     // the first level after the last change; 0: never changed
  STORED(int, LastDifficulty);                  // before the last change
  STORED(int, CurrentDifficulty);
};

class StorageEventPrivilegeCard : public StorageBase {
  DESCRIBED(StorageEventPrivilegeCard);
  STORED(std::uint64_t, TaskPopTime);              // when the window last opened by itself, in ms of the server's clock
  STORED(std::uint64_t, MonthlyCardBuyTime);       // ms of the server's clock
  STORED(std::uint64_t, MonthlyCardRewardTime);    // ms of the server's clock
  STORED(std::uint64_t, PermanentCardBuyTime);     // ms of the server's clock; 0: not owned
  STORED(std::uint64_t, PermanentCardRewardTime);  // ms of the server's clock
};

class StorageEventRecallTask : public StorageBase {
  DESCRIBED(StorageEventRecallTask);
  STORED(std::uint64_t, TaskStartTime);
  STORED(std::uint64_t, TaskFinishTime);  // when the reward was claimed, in ms of the server's clock; 0: not yet
  STORED(int, TaskProgressViewed);        // as the event's window showed it last
  STORED(int, TaskProgressViewed2);       // as the windows of a level showed it last
  STORED(int, TaskProgress);
};

// The event for returning players.
class StorageEventRecall : public StorageBase {
  DESCRIBED(StorageEventRecall);
  STORED(std::uint64_t, OpenTime);        // ms of the server's clock
  STORED(std::uint64_t, LoginBonusTime);  // ms of the server's clock
  STORED(int, LoginBonusTimes);
  STORED(std::uint64_t, TaskPopTime);              // when the window last opened by itself, in ms of the server's clock
  STORED_MAP(int, StorageEventRecallTask, Tasks);  // by day; 0 is the first day of the event
  STORED(std::uint64_t, BundleBuyTime);
  STORED(int, BundleBuyTimes);
};

class StorageCookAchievement : public StorageBase {
  DESCRIBED(StorageCookAchievement);
  STORED(int, AchievementProgress);
  STORED(bool, AnimationPlayed);
  STORED(int, CurrentStar);
};

class StorageCookLevelResult : public StorageBase {
  DESCRIBED(StorageCookLevelResult);
  STORED(bool, Success);
  STORED(int, Score);
  STORED(int, BonusDiamond);
  STORED(bool, FragmentCollected);
};

class StorageCookUpgradeData : public StorageBase {
  DESCRIBED(StorageCookUpgradeData);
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
  DESCRIBED(StorageCookUpgrade);
  STORED_MAP(std::string, StorageCookUpgradeData, MapUpgradeData);
  STORED_LIST(int, MapUnlockOrder);
};

}  // namespace Vantrel
