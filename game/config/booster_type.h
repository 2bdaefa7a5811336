// What an item does for the player.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

//   MoveSpeedAddition ... FinishNow   the boosters: shoes, hourglass, double coins, heart, magic wand
//   Infinity...                       a booster that the player can use without limit for some time
//   AutoConvertCoin                   coins of the highest world that the player has reached
//   ReviveItem                        a second chance
//   BattlePassCoin                    unused
ENUM(eBoosterType, None, Diamond, Coin, Energy, EnergyInfinite, MoveSpeedAddition, WorkTimeAddition, CoinAddition, ResetPatient,
     FinishNow, AutoConvertCoin, Fashion, ActivityToken, InfinityFlyShoes, InfinitySandglass, InfinityDoublecoins, MonthlyCard,
     PermanentCard, ReviveItem, BattlePassCoin);

eBoosterType Type2Booster(int type);  // type: HotelItemConfig::Type

}  // namespace Vantrel
