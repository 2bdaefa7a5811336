// What opens at a level. The levels stand in the game's one row of settings.
#pragma once

#include "game/framework/manager.h"

namespace Vantrel {

class HotelUnlockModel : public Manager<HotelUnlockModel> {
 public:
  // What guests judge: from the level's own map on, also when an earlier one is played again.
  bool IsLikeUnlock() const;
  bool IsEnableLike(int mapId) const;
  bool IsSmileUnlock() const;
  bool IsEnableSmile(int mapId) const;
  bool IsMatchRoomUnlock() const;
  bool IsEnableMatchRoom(int mapId) const;

  bool IsUpgradeUnlock() const;
  bool IsWorlMapUnlock() const;
  bool IsFashionUnlock() const;
  bool IsCancelMoveUnlock() const;
  bool IsSendReviveStoneUnlock() const;
  bool IsInDynamicDifficultRange(int levelId) const;
};

}  // namespace Vantrel
