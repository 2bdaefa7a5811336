#include "game/config/booster_type.h"

namespace Vantrel {

eBoosterType Type2Booster(int type) {
  using enum eBoosterType;
  switch (type) {
    case 1: return Diamond;
    case 2: return Coin;
    case 3: return Energy;
    case 4: return EnergyInfinite;
    case 5: return AutoConvertCoin;
    case 6: return ActivityToken;
    case 8: return ReviveItem;
    case 10: return MoveSpeedAddition;
    case 11: return WorkTimeAddition;
    case 12: return CoinAddition;
    case 13: return ResetPatient;
    case 14: return FinishNow;
    case 15: return InfinityFlyShoes;
    case 16: return InfinitySandglass;
    case 17: return InfinityDoublecoins;
    case 20: return Fashion;
    case 30: return MonthlyCard;
    case 31: return PermanentCard;
    default: return None;
  }
}

}  // namespace Vantrel
