// Records of timed events that the profile format shares with an older cooking game. This game uses only the piggy banks and,
// in old profiles, ActivityWinStreak. The others are loaded and saved unchanged.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

class StorageCookBattlePassActivity : public StorageBase {
  DESCRIBED(StorageCookBattlePassActivity);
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
};

class StorageCookCollectionRankActivityRobot : public StorageBase {
  DESCRIBED(StorageCookCollectionRankActivityRobot);
  STORED(int, UserId);
  STORED(int, BehaviorId);
  STORED(std::uint64_t, LastAddScoreTimeStamp);
  STORED(int, AddScoreOneDay);
  STORED(int, Score);
};

class StorageCookCollectionRankActivity : public StorageBase {
  DESCRIBED(StorageCookCollectionRankActivity);
  STORED(int, ClamedStage);
  STORED(int, CollectionNumber);
  STORED(int, TaskCollectionNumber);
  STORED(bool, ClameRankReward);
  STORED_MAP(std::string, StorageCookCollectionRankActivityRobot, Robots);
  STORED(bool, ShowedEndTip);
};

class StorageCookXmasActivityDecorations : public StorageBase {
  DESCRIBED(StorageCookXmasActivityDecorations);
  STORED(bool, UnLocked);
};

class StorageCookEaster2020Activity : public StorageBase {
  DESCRIBED(StorageCookEaster2020Activity);
  STORED_MAP(int, bool, ClaimedStage);
  STORED(bool, ClaimedFinalReward);
  STORED(bool, OpenedWindow);
  STORED(int, FinishLevelPassBound);
  STORED(int, Bell);
  STORED_MAP(std::string, bool, LevelResult);
  STORED_MAP(std::string, bool, RewardResult);
  STORED_MAP(int, StorageCookXmasActivityDecorations, Decorations);
  STORED_MAP(int, bool, ClaimedBellStage);
  STORED(bool, ClaimedBellFinalReward);
  STORED(bool, FinalBuildingAnimationPlayed);
  STORED_MAP(int, int, LevelEnterCount);
  STORED(bool, GoldenCouponState, SaveNow);
  STORED_MAP(int, bool, GoldenCouponClaimReward);
};

class StorageCookEndlessDailyReward : public StorageBase {
  DESCRIBED(StorageCookEndlessDailyReward);
  STORED_MAP(std::string, bool, DailyRewardClaim);
};

class StorageCookEndlessActivity : public StorageBase {
  DESCRIBED(StorageCookEndlessActivity);
  STORED_MAP(std::string, StorageCookEndlessDailyReward, RewardClaimDetail);
  STORED_MAP(std::string, int, MaxScoreDetail);
  STORED(std::int64_t, LastEnterTime);
  STORED(int, FreeGameCount);
  STORED(std::int64_t, LastAddFreeTimestamp);
  STORED(std::int64_t, LastOldManTimestamp);
  STORED(int, OldManCount);
  STORED(bool, IsGetFinalReward);
  STORED(int, RankDataCache);
};

class StorageCookHalloweenCandyActivity : public StorageBase {
  DESCRIBED(StorageCookHalloweenCandyActivity);
  STORED_MAP(std::string, bool, ClaimedStage);
  STORED(bool, ClaimedFinalReward);
  STORED(bool, OpenedWindow);
  STORED(int, CandyCount);
};

class StorageCookLegendPiggyBankRaidInfo : public StorageBase {
  DESCRIBED(StorageCookLegendPiggyBankRaidInfo);
  STORED(int, RaidId);
  STORED_LIST(int, RewardType);
  STORED_LIST(int, RewardCount);
  STORED(bool, IsBought);
  STORED(bool, PlayedAnimation);
  STORED(std::int64_t, EndTime);
};

class StorageCookLegendPiggyBankActivity : public StorageBase {
  DESCRIBED(StorageCookLegendPiggyBankActivity);
  STORED(int, LastRaidId);
  STORED(std::int64_t, LastRaidTime);
  STORED(std::int64_t, LastBoughtTime);
  STORED_MAP(int, StorageCookLegendPiggyBankRaidInfo, RaidInfos);
  STORED(int, RaidedTimes);
};

class StorageCookMonthCardActivity : public StorageBase {
  DESCRIBED(StorageCookMonthCardActivity);
  STORED(std::int64_t, PurchasedTime);
  STORED_MAP(int, bool, SignInState);
  STORED(bool, ClaimedFinalReward);
  STORED(bool, GaveUpReissue);
  STORED(int, ResignInTimes);
};

class StorageCookMysteryBoxActivity : public StorageBase {
  DESCRIBED(StorageCookMysteryBoxActivity);
  STORED(std::uint32_t, WinLevelContinuousAmount);
  STORED(int, ActivedBoostId);
};

class StorageCookNoDieChallengeActivity : public StorageBase {
  DESCRIBED(StorageCookNoDieChallengeActivity);
  STORED_MAP(std::string, bool, LevelResult);
  STORED_MAP(std::string, bool, RewardResult);
  STORED(std::int64_t, LastDisplayEntryWindowTime);
  STORED(int, Energy, SaveNow);
  STORED(std::int64_t, UnlimitEnergyEndUTCTimeInSeconds);
  STORED(std::int64_t, LastAddEnergyTime);
};

// One piggy bank. The "old man" in these names is the character that introduces the banks.
class StorageCookPiggyBankOneData : public StorageBase {
  DESCRIBED(StorageCookPiggyBankOneData);
  STORED(bool, CliamRewardData);
  STORED(int, DiamondData);  // diamonds in the bank
  STORED(int, LastDiamondData);  // the number that the player saw last
  STORED(bool, OldManOpenState);  // the bank's free diamonds were given
  STORED(std::int64_t, EndTimestamp);  // ms since 1970
  STORED(bool, CallOldMan);
};

// The piggy banks of one event.
class StorageCookPiggyBankActivity : public StorageBase {
  DESCRIBED(StorageCookPiggyBankActivity);
  STORED(std::string, NowDataId);  // the current bank
  STORED(bool, IsOpenFirstOldMan);  // the player has seen the introduction
  STORED_MAP(std::string, bool, OpenState);  // which banks this player gets
  STORED_MAP(std::string, StorageCookPiggyBankOneData, AllPiggyBankData);
  STORED(bool, IsFinishAll);  // no bank is left, or the event has ended
};

class StorageCookThanksgivingActivity : public StorageBase {
  DESCRIBED(StorageCookThanksgivingActivity);
  STORED_MAP(int, bool, ClaimedStage);
  STORED(bool, ClaimedFinalReward);
  STORED(bool, OpenedWindow);
  STORED(int, Leaves);
};

class StorageCookWinStreakActivity : public StorageBase {
  DESCRIBED(StorageCookWinStreakActivity);
  STORED(std::uint32_t, WinLevelContinuousAmount);
};

class StorageCookXmasActivity : public StorageBase {
  DESCRIBED(StorageCookXmasActivity);
  STORED_MAP(int, bool, ClaimedStage);
  STORED(bool, ClaimedFinalReward);
  STORED(bool, OpenedWindow);
  STORED(int, Snow);
  STORED(int, Bell);
  STORED_MAP(std::string, bool, LevelResult);
  STORED_MAP(std::string, bool, RewardResult);
  STORED_MAP(int, StorageCookXmasActivityDecorations, Decorations);
  STORED_MAP(int, bool, ClaimedBellStage);
  STORED(bool, ClaimedBellFinalReward);
  STORED(bool, FinalBuildingAnimationPlayed);
  STORED_MAP(int, int, LevelEnterCount);
};

class StorageCookActivity : public StorageBase {
  DESCRIBED(StorageCookActivity);
  STORED_MAP(std::string, StorageCookNoDieChallengeActivity, ActivityNoDieChallenge);
  STORED_MAP(std::string, StorageCookEndlessActivity, ActivityEndless);
  STORED_MAP(std::string, StorageCookPiggyBankActivity, ActivityPiggyBank);
  STORED_MAP(std::string, int, ActivityPiggyBankUserGroup);
  STORED_MAP(std::string, StorageCookWinStreakActivity, ActivityWinStreak);
  STORED_MAP(std::string, StorageCookMysteryBoxActivity, ActivityMysteryBox);
  STORED_MAP(std::string, StorageCookCollectionRankActivity, ActivityCollectionRank);
  STORED_MAP(std::string, StorageCookHalloweenCandyActivity, ActivityHalloweenCandy);
  STORED_MAP(std::string, StorageCookThanksgivingActivity, ActivityThanksGiving);
  STORED_MAP(std::string, StorageCookXmasActivity, ActivityXmas);
  STORED_MAP(std::string, StorageCookEaster2020Activity, ActivityEaster2020);
  STORED_MAP(std::string, StorageCookBattlePassActivity, ActivityBattlePass);
  STORED_MAP(std::string, StorageCookLegendPiggyBankActivity, ActivityLegendPiggyBank);
  STORED_MAP(std::string, StorageCookMonthCardActivity, ActivityMonthCard);
};

}  // namespace Vantrel
