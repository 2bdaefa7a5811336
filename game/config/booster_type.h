// What an item does for its owner.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

ENUM(eBoosterType, None, Diamond, Coin, Energy, EnergyInfinite, MoveSpeedAddition, WorkTimeAddition, CoinAddition, ResetPatient,
     FinishNow, AutoConvertCoin, Fashion, ActivityToken, InfinityFlyShoes, InfinitySandglass, InfinityDoublecoins, MonthlyCard,
     PermanentCard, ReviveItem, BattlePassCoin);

eBoosterType Type2Booster(int type);  // of the item's row

}  // namespace Vantrel
