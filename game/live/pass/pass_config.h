// The tables of the pass. All come from the server with the event; docs/pass.md tells what is changed where.
//
// A reward is an item's id, or with a minus a chest's. In a chest, a minus names a row that is drawn from.
#pragma once

#include <string>
#include <vector>

#include "game/config/table.h"

namespace Vantrel {

constexpr int kPassCoin = 801;  // an item

// Rows of the table "consts": texts and numbers.
enum class PassConst {
  EggsInLevel = 1,
  TipGift = 9,
  TipLevel,
  TipLock,
  ChestNeedsTicket = 16,
  ChestLater,
  ChestCoins,
  ChestReady,
  EggTipSeconds = 100,
  BarSeconds = 102,
  StarSeconds = 105,
  GiftBagDays = 304,
  FewestEggs,
  MostEggs,
};

}  // namespace Vantrel

namespace Vantrel::Config {

struct BattlePassConfig {
  DESCRIBED(BattlePassConfig);
  FIELD(int, id);
  FIELD(std::vector<int>, openType);
  FIELD(std::vector<int>, openTypeParam);
  FIELD(int, maxLevel);
  FIELD(int, currencyTypeId);  // the eggs: an item
  FIELD(int, currencyDiamondRate);  // eggs for a diamond
  FIELD(int, decoRoomId);  // 0: there is no room
  FIELD(int, countdownUIShowTime);
  FIELD(std::vector<int>, luckyDaysOpenTime);  // seconds after the pass has begun
  FIELD(std::vector<int>, luckyDaysTime);  // how long each lasts, in seconds
  FIELD(int, luckyDaysRewardsRate);
  FIELD(int, goldenTicketShopItem);
  FIELD(std::vector<int>, goldenTicketBundle);  // what the ticket adds: energy, guests, seconds
  FIELD(std::vector<int>, goldenChestID);  // behind the last level: the first one, then those that are drawn from
};

struct BattlePassLevelUpCoinsConfig {  // holds until the next row
  DESCRIBED(BattlePassLevelUpCoinsConfig);
  FIELD(int, level);
  FIELD(int, coins);
};

struct BattlePassBundlesConfig {
  DESCRIBED(BattlePassBundlesConfig);
  FIELD(int, id);
  FIELD(std::string, name);
  FIELD(std::vector<int>, coinRange);  // for players who have got so many coins, from and to
  FIELD(int, location);  // its place in the window, from 1 on
  FIELD(int, rewardCoins);
  FIELD(int, shopItemId);
  FIELD(std::string, image);
  FIELD(int, platform);
  bool IsFor(int totalCoins) const { return coinRange.size() > 1 && coinRange[0] <= totalCoins && totalCoins <= coinRange[1]; }
};

struct BattlePassLevelRewardsConfig {
  DESCRIBED(BattlePassLevelRewardsConfig);
  FIELD(int, type);
  FIELD(std::vector<int>, typeParam);
  FIELD(int, firstWinReward);
  FIELD(int, winReward);
};

struct BattlePassRewardsConfig {
  DESCRIBED(BattlePassRewardsConfig);
  FIELD(int, level);
  FIELD(std::vector<int>, freeReward);
  FIELD(int, freeRewardCount);
  FIELD(std::vector<int>, goldenReward);  // of level 0 all of them, else the first
  FIELD(std::vector<int>, goldenRewardCount);
};

struct BattlePassChestsConfig {
  DESCRIBED(BattlePassChestsConfig);
  FIELD(int, id);
  FIELD(std::vector<int>, rewards);
  FIELD(std::vector<int>, rewardCount);
  FIELD(std::string, atlas);
  FIELD(std::string, icon);
  FIELD(int, type);  // 2: nobody knows what is in it
  FIELD(int, boxType);  // its looks as it opens
};

struct BattlePassRandomConfig {
  DESCRIBED(BattlePassRandomConfig);
  FIELD(int, id);
  FIELD(std::vector<int>, rewards);
  FIELD(std::vector<int>, weights);
  FIELD(std::vector<int>, count);  // at most, or from and to
};

struct BattlePassConstsConfig {  // single numbers and texts; PassConst names them
  DESCRIBED(BattlePassConstsConfig);
  FIELD(int, id);
  FIELD(std::string, value);
};

struct BattlePassTables {
  DESCRIBED(BattlePassTables);
  TABLE("activityconfig", BattlePassConfig, activities);
  TABLE("levelupcoins", BattlePassLevelUpCoinsConfig, levelUpCoins);  // by level
  TABLE("bundles", BattlePassBundlesConfig, bundles);
  TABLE("levelrewards", BattlePassLevelRewardsConfig, levelRewards);
  TABLE("rewards", BattlePassRewardsConfig, rewards);  // by level
  TABLE("chests", BattlePassChestsConfig, chests);
  TABLE("random", BattlePassRandomConfig, random);
  TABLE("consts", BattlePassConstsConfig, consts);
  std::string Index();
};

class BattlePassConfigManager : public BattlePassTables {
 public:
  bool Initialize(const std::string& json);  // false: it can't be read, and all stays as it was
  const BattlePassConfig* activity() const { return hasActivity_ ? &activity_ : nullptr; }  // the pass in force

 private:
  BattlePassConfig activity_;
  bool hasActivity_ = false;
};

}  // namespace Vantrel::Config
