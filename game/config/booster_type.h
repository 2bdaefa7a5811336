// What an item does for the player.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

// MoveSpeedAddition to FinishNow are the boosters: shoes, hourglass, double coins, heart and magic wand. Infinity...: unlimited use
// of a booster for some time. AutoConvertCoin: coins of the highest world that the player has reached. ReviveItem: a second chance.
ENUM(eBoosterType, None, Diamond, Coin, Energy, EnergyInfinite, MoveSpeedAddition, WorkTimeAddition, CoinAddition, ResetPatient,
     FinishNow, AutoConvertCoin, Fashion, ActivityToken, InfinityFlyShoes, InfinitySandglass, InfinityDoublecoins, MonthlyCard,
     PermanentCard, ReviveItem, BattlePassCoin);

eBoosterType Type2Booster(int type);  // type: HotelItemConfig::Type

}  // namespace Vantrel
