// Rows of live events: their tables come from the server with the event, or with the game.
//
// OpenType and OpenTypeParam are conditions, all of which must hold. Of tables named Base only the first row counts.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config {

struct PrivilegeCardBase {
  DESCRIBED(PrivilegeCardBase);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(int, MonthlyCardDuration);  // days
  FIELD(std::vector<int>, ItemIdMonthly);  // paid at once
  FIELD(std::vector<int>, ItemCountMonthly);
  FIELD(std::vector<int>, ItemIdDailyMonthly);  // each day
  FIELD(std::vector<int>, ItemCountDailyMonthly);
  FIELD(std::vector<int>, ItemIdPermanent);
  FIELD(std::vector<int>, ItemCountPermanent);
  FIELD(std::vector<int>, ItemIdDailyPermanent);
  FIELD(std::vector<int>, ItemCountDailyPermanent);
};

// For players who come back after a long time.
struct RecallBase {
  DESCRIBED(RecallBase);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(int, Duration);  // seconds
};

// A row for each login.
struct RecallLogin {
  DESCRIBED(RecallLogin);
  FIELD(int, Id);
  FIELD(std::vector<int>, ItemId);
  FIELD(std::vector<int>, ItemCount);
};

// A row for each day.
struct RecallTask {
  DESCRIBED(RecallTask);
  FIELD(int, Id);
  FIELD(int, ObjectiveType);
  FIELD(int, ObjectiveValue);
  FIELD(std::vector<int>, ItemId);
  FIELD(std::vector<int>, ItemCount);
};

struct ValentineBase {
  DESCRIBED(ValentineBase);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(std::string, TokenName);
  FIELD(int, TaskCount);  // likes to collect in a day
  FIELD(int, RewardCountTask);  // keys for them
  FIELD(int, RewardCountLogin);  // keys for coming
  FIELD(std::vector<int>, TokenList);  // for the first tile, the second ...
  FIELD(std::vector<int>, PriceList);  // diamonds for a tile without a key
  FIELD(int, RewardItemToken);  // with the last reward
  FIELD(std::vector<int>, RewardItemList);
  FIELD(std::vector<int>, RewardItemCountList);
  FIELD(std::vector<int>, Items);  // of the token store
  FIELD(std::vector<int>, ItemsCount);
  FIELD(std::vector<int>, ItemsPrice);  // tokens
};

struct WinStreakBase {
  DESCRIBED(WinStreakBase);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(int, MinWinLevelAmout);
};

struct WinStreakConfig {
  DESCRIBED(WinStreakConfig);
  FIELD(int, Id);
  FIELD(int, WinTimes);  // levels won in a row
  FIELD(int, BonusIdFirst);  // for the first time
  FIELD(int, BonusId);
  FIELD(int, GoldOrder);  // orders in the next level
};

struct WinStreakBonus {
  DESCRIBED(WinStreakBonus);
  FIELD(int, Id);
  FIELD(std::vector<int>, Item);
  FIELD(std::vector<int>, Count);
  FIELD(std::vector<int>, Weight);
  FIELD(int, Times);  // draws
};

struct LevelRushConfig {
  DESCRIBED(LevelRushConfig);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
};

struct LevelRushTaskConfig {
  DESCRIBED(LevelRushTaskConfig);
  FIELD(int, Id);
  FIELD(std::string, FoodstuffIcon);  // picture of what is collected
  FIELD(std::string, DishesIcon);
  FIELD(std::string, DishesName);  // text key
  FIELD(int, TaskCollectionValue);
  FIELD(std::vector<int>, TaskBonus);
  FIELD(std::vector<int>, BonusNum);
  FIELD(std::vector<int>, CollectionValueInLevel);  // in one level after the other, over and over
  FIELD(int, TaskDuration);  // seconds
};

struct ChristmasEventConfig {
  DESCRIBED(ChristmasEventConfig);
  FIELD(int, Id);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(float, ExchangeRate);
  FIELD(std::string, ActivityType);
  FIELD(int, FreeLeaf);
  FIELD(int, StartTime);
  FIELD(int, EndTime);
};

// One for each day, in the order of Id.
struct ChristmasBonusConfig {
  DESCRIBED(ChristmasBonusConfig);
  FIELD(int, Id);
  FIELD(int, Arg1);  // item
  FIELD(std::string, Image);
  FIELD(int, Reward);  // how many
};

}  // namespace Vantrel::Config
