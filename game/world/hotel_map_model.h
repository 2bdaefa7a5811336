// How far the player has come in each hotel: the map records of the profile.
#pragma once

#include <memory>

#include "game/framework/manager.h"
#include "game/sdk/storage/records/hotel.h"

namespace Vantrel {

class HotelMapModel : public Manager<HotelMapModel> {
 public:
  std::shared_ptr<StorageHotelMap> GetStorageByMapID(int mapId);  // made, locked, for a map of the tables; else nullptr
  bool IsUnlock(int mapId);
  int GetLatestLevelId();  // the next level of the highest open map; opens the first map of a new player
  int GetMapLimitLevelId(int mapId) const;

  int MaxMapID = 0;  // the highest open map, known once the latest level was asked for
};

}  // namespace Vantrel
