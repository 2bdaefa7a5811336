// Coins. Each world has its own: those of the first pay nothing in the second.
//
// A spending above the balance, an amount below 1 and a world below 1 are refused: false, and nothing is changed, told or reported.
#pragma once

#include "engine/base/describe.h"
#include "engine/graphics/picture.h"
#include "game/bi/item_change.h"
#include "game/framework/manager.h"

namespace Vantrel {

ENUM(CurrencyType, DIAMOND, WORLD1_COIN, WORLD2_COIN, WORLD3_COIN);
enum class CoinSpriteType { LevelTopCoin, LevelWinCoin, UpgradeCoin, CheckInCoin, CheckOutCoin };

class HotelCoinModel : public Manager<HotelCoinModel> {
 public:
  // Of the world that the player is in
  int CoinNumber() const;
  bool AddCoin(int count, const Reason& reason = {}, bool raise = true);  // raise: tells CHANGE_GOLD
  bool CostCoin(int count, const Reason& reason = {});
  bool SetCoin(int count);

  int CoinNumberByWorldId(int worldId) const;  // -1: there is no such world
  bool AddCoinByWorldId(int worldId, int count, const Reason& reason = {}, bool raise = true);
  bool CostCoinByWorldId(int worldId, int count, const Reason& reason = {});
  bool SetCoinByWorldId(int worldId, int count, bool raise = true);

  // Of a world; 0 is the present one.
  CurrencyType GetCurrWorldCoinEmenuType(int worldId) const;
  Picture GetCoinSprite(int worldId, CoinSpriteType kind) const;
};

extern template class Manager<HotelCoinModel>;

}  // namespace Vantrel
