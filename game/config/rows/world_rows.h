// Rows of the world table file, "Configs/WorldConfig/world".
//
// A map's id is its world's times ten and its number there (11 is the first); a level's id is the map's times a thousand and its
// number (11001 is the first).
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config {

// Pictures are named without their atlas. An upgrade icon stands beside the field of the upgrade row that its name tells.
struct HotelWorldConfig {
  DESCRIBED(HotelWorldConfig);
  FIELD(int, WorldId);
  FIELD(std::string, WorldName);
  FIELD(int, InitiallyUnlocked);
  FIELD(int, MapsNum);  // that it is to have one day
  FIELD(int, CoinId);   // its coins are an item of their own
  FIELD(int, CurrencyRatio);  // coins for a diamond
  FIELD(std::string, LevelWinCoinImage);
  FIELD(std::string, LevelTopCoinImage);
  FIELD(std::string, UpgradeCoinIconImage);
  FIELD(std::string, upgradeCoinIconImage1);
  FIELD(std::string, upgradeCoinIconImage2);
  FIELD(std::string, upgradePatienceImage);
  FIELD(std::string, upgradeTimeCostImage);
  FIELD(std::string, upgradeTimeCleanImage);
  FIELD(std::string, upgradeSlotImage);
  FIELD(std::string, upgradeCountImage);
  FIELD(std::string, upgradeLoveImage);
  FIELD(std::string, worldBGM);
  FIELD(std::string, newWorldEntranceBg);
  FIELD(std::string, newWorldEntranceBarCode);
  FIELD(std::string, payEffect);
  FIELD(std::string, flyCoinEffect);
  FIELD(std::string, maxLevelAmount);
  FIELD(std::string, checkoutCoin);
  FIELD(std::string, gameCoin);
  FIELD(std::string, gameCoinDouble);
  FIELD(std::string, levelVectoryCoin);
  FIELD(std::string, levelVectoryCoinDouble);
  FIELD(std::string, dailyBonusCoin);
};

struct TableRoom;

struct HotelWorldMapConfig {
  DESCRIBED(HotelWorldMapConfig);
  FIELD(int, MapId);
  FIELD(int, WorldId);
  FIELD(std::string, MapName);  // text key, as all texts here
  FIELD(std::string, MapMusic);  // while a level runs
  FIELD(std::string, MapFilePath);  // of its window
  FIELD(std::string, MapImage);
  FIELD(int, LevelCount);      // levels with a row of their own; those after them repeat
  FIELD(int, LoopLevelCount);  // the last so many of them
  FIELD(int, LevelLimit);      // the last number there is
  FIELD(int, LikeMultiplier);  // coins for what went well
  FIELD(int, SmileMultiplier);
  FIELD(int, RoomMultiplier);
  FIELD(int, ItemMultiplier);
  FIELD(int, OrderMultiplier);
  FIELD(int, GuestMultiplier);
  FIELD(int, NoUnmatchMultiplier);
  FIELD(int, NoCleanStepMultiplier);
  FIELD(int, RoomTypePlus);
  FIELD(int, idleUnlockLevel);  // the gift that comes again and again
  FIELD(int, idleItem);
  FIELD(int, idleItemNum);
  FIELD(int, idleDuration);  // seconds
  FIELD(int, OpenMap);       // that its last level opens; 0: none
  FIELD(std::string, FinishDesc);
  FIELD(std::string, NextDestination);
  FIELD(std::string, NextSeat);
  FIELD(int, MapReward);
  FIELD(int, MapRewardNum);
  FIELD(float, MoveSpeedFactor);
  FIELD(float, RoleScale);
  FIELD(std::vector<float>, InViewOffset);  // x and y, or nothing
  FIELD(std::vector<float>, OutViewOffset);
  FIELD(float, InViewScale);
  FIELD(float, OutViewScale);
  FIELD(float, MaxViewScale);
  FIELD(std::string, LockTip);
  FIELD(float, FailCoinFactor);  // share of a lost level's money that becomes coins
  std::vector<const TableRoom*> HomeRoomList() const;  // its rooms to furnish
};

// For levels won in a row. No table has such rows, and nothing reads them.
struct KeepWinConfig {
  DESCRIBED(KeepWinConfig);
  FIELD(int, Id);
  FIELD(int, GroupId);
  FIELD(int, LevelId);
  FIELD(bool, KeyLevel);
  FIELD(std::string, LevelImage);
  FIELD(int, GoldOrderCount);
  FIELD(std::vector<int>, Reward);  // items
  FIELD(std::vector<int>, RewardCount);  // how many of each
};

// A level on the way to the next reward. Made of level rows, see GetLevelChapterLevelCfgs.
struct LevelChapterConfig {
  int MapId = 0, LevelId = 0, LevelNumber = 0, Chapter = 0;
  std::string Reward;
};

}  // namespace Vantrel::Config
