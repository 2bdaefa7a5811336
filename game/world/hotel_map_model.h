// How far the player has come in each hotel: the map records of the profile.
//
// A map's last level can be won again and again: the record stays there, and counts how often.
#pragma once

#include <memory>

#include "engine/base/math.h"
#include "game/framework/manager.h"
#include "game/player/reached_levels.h"
#include "game/sdk/storage/records/hotel_map.h"

namespace Vantrel {

class HotelMapModel : public Manager<HotelMapModel> {
 public:
  std::shared_ptr<StorageHotelMap> GetStorageByMapID(int mapId);  // made, locked, for a map of the tables; else nullptr
  void UnlockMap(int mapId);
  bool IsUnlock(int mapId);

  int MaxMapID() const;  // the highest open map; 0: none
  int GetLatestLevelId();  // the next level of the highest open map; opens the first map of a new player
  int GetLatestLevelByMap(int mapId);  // its next level
  int GetMapLimitLevelId(int mapId) const;
  void StorageLevelId(int mapId, int levelId);

  bool IsCleanLevel(int mapId);  // its last level was won
  void CleanMapLevel(int mapId);
  int GetOverLevelCount(int mapId);  // how often it was won
  void SetOverLevelCount(int mapId);  // once more

  // A won level moves the map's record on. Gives the level to play next; 0, and nothing changes, when it was counted already.
  int PassLevel(int levelId, int currentLevelId);

  // The ticket to the next map.
  bool IsPlayTicket(int mapId) const;
  void SavePlayTicket(int mapId);  // uses it
  bool PopUI() const;  // offers it; false: nothing opened
  void
  FixOldData();  // offers it again to whoever hasn't taken its reward; opens the next map to players from before there were tickets

  // How a map is looked at; 1 and no offset for one that the tables lack.
  float GetMapInViewScale(int mapId) const;
  float GetMapOutViewScale(int mapId) const;
  float GetMapMaxViewScale(int mapId) const;
  float GetRoleScale(int mapId) const;
  float GetMoveSpeedFactor(int mapId) const;
  Vec3 GetMapInViewOffset(int mapId) const;
  Vec3 GetMapOutViewOffset(int mapId) const;

  void DEBUG_SetCleanMapLevelState(int mapId, bool clean);
  void DEBUG_SetOverLevelCount(int mapId, int count);

  bool MarkPassAllNomalLevel = false;  // the last designed level was won just now
  bool MarkShowTicket = false;  // the ticket is to be offered

 private:
  std::shared_ptr<StorageHotelMap> Known(int mapId) const;
};

extern template class Manager<HotelMapModel>;

}  // namespace Vantrel
