#include "game/world/hotel_map_model.h"

#include "engine/base/log.h"
#include "game/config/hotel_config_manager.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

static StorageList<StorageHotelMap>& Maps() { return StorageManager::Instance().GetStorage<StorageHotel>().Maps(); }

std::shared_ptr<StorageHotelMap> HotelMapModel::GetStorageByMapID(int mapId) {
  if (auto known = Maps().Find([=](const StorageHotelMap& map) { return map.MapId() == mapId; })) return known;
  if (!Config::HotelConfigManager::Instance().MapConfigDic.Has(mapId)) {
    LogError("there is no map ", mapId);
    return nullptr;
  }
  StorageHotelMap& map = Maps().Add();
  map.SetLevelId(mapId * 1000 + 1);
  map.SetMapId(mapId);
  Maps().Sort([](const StorageHotelMap& a, const StorageHotelMap& b) { return a.MapId() > b.MapId(); });
  return GetStorageByMapID(mapId);
}

bool HotelMapModel::IsUnlock(int mapId) {
  auto map = GetStorageByMapID(mapId);
  return map && map->Unlock();
}

int HotelMapModel::GetLatestLevelId() {
  if (auto open = Maps().Find([](const StorageHotelMap& map) { return map.Unlock(); })) {
    MaxMapID = open->MapId();
    return open->LevelId();
  }
  auto first = GetStorageByMapID(11);
  if (!first) return 0;
  first->SetUnlock(true);
  return first->LevelId();
}

int HotelMapModel::GetMapLimitLevelId(int mapId) const {
  const auto* map = Config::HotelConfigManager::Instance().MapConfigDic.Find(mapId);
  return mapId * 1000 + (map ? (*map)->LevelLimit : 999);
}

}  // namespace Vantrel
