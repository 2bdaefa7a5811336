#include "game/config/hotel_config_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/assets.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "game/config/changeable_config.h"

namespace Vantrel::Config {

struct GameFile {
  DESCRIBED(GameFile);
  FIELD(std::vector<HotelGlobalConfig>, global);
  FIELD(std::vector<HotelItemConfig>, items);
  FIELD(std::vector<HotelNotificationConfig>, pushnotification);
};

struct WorldFile {
  DESCRIBED(WorldFile);
  FIELD(std::vector<HotelWorldConfig>, worlds);
  FIELD(std::vector<HotelWorldMapConfig>, maps);
};

template <class T>
static const T* Find(std::span<const T> rows, int T::* key, int value) {
  auto row = std::find_if(rows.begin(), rows.end(), [&](const T& r) { return r.*key == value; });
  return row == rows.end() ? nullptr : &*row;
}

template <class T>
const T* HotelConfigManager::Load(const std::string& path, const std::string& key) {
  Bytes text = LoadAsset(path + ".json");
  if (!text) return LogError("Load config error: ta=null configPath=", path, ",key=", key), nullptr;
  if (text->empty()) return LogError("Load config error: ta.text IsNullOrEmpty configPath=", path, ",key=", key), nullptr;
  auto file = std::make_shared<T>();
  std::string json = ChangeableConfig::Instance().AddChangeableConfig(key, *text);
  if (JsonResult result = FromJson(*file, json); !result) throw std::runtime_error(Mistakes(path, json, result));
  files_.push_back(file);
  return file.get();
}

void HotelConfigManager::InitGameConfigs() {
  const GameFile* file = Load<GameFile>("Configs/CommonConfig/game", "game");
  if (!file) return;
  if (file->global.empty()) throw std::runtime_error("the game file has no row in its table global");
  OrderedMap<int, const HotelNotificationConfig*> notifications;
  for (const HotelNotificationConfig& row : file->pushnotification)
    if (std::exchange(notifications[row.Id], &row))
      throw std::runtime_error(Cat("the table pushnotification has two rows ", row.Id));
  HotelGlobalConfig = &file->global[0];
  HotelItemConfigs = file->items;
  if (!notifications.empty()) HotelNotificationConfigs = std::move(notifications);
}

const HotelItemConfig* HotelConfigManager::GetData_ItemsConfig(int id) const {
  return Find(HotelItemConfigs, &HotelItemConfig::Id, id);
}

void HotelConfigManager::InitWorldConfigs() {
  const WorldFile* file = Load<WorldFile>("Configs/WorldConfig/world", "world");
  if (!file) return;
  HotelWorldConfigs = file->worlds;
  HotelWorldMapConfigs = file->maps;
  WorldConfigDic.Clear();
  MapConfigDic.Clear();
  WorldMapsCofnigDic.Clear();
  for (const HotelWorldConfig& row : HotelWorldConfigs) WorldConfigDic[row.WorldId] = &row;
  for (const HotelWorldMapConfig& row : HotelWorldMapConfigs) {
    MapConfigDic[row.MapId] = &row;
    WorldMapsCofnigDic[row.WorldId].push_back(&row);
  }
}

const HotelWorldMapConfig* HotelConfigManager::GetNextHotelMapConfig(int mapId) const {
  const HotelWorldMapConfig* map = Find(HotelWorldMapConfigs, &HotelWorldMapConfig::MapId, mapId);
  return map && map != &HotelWorldMapConfigs.back() ? map + 1 : map;
}

bool HotelConfigManager::IsTheLastMap(int mapId) const {
  return mapId > 0 && !HotelWorldMapConfigs.empty() &&
         std::none_of(HotelWorldMapConfigs.begin(), HotelWorldMapConfigs.end(), [=](auto& row) { return row.MapId > mapId; });
}

bool HotelConfigManager::IsTheLastWorld(int worldId) const {
  return worldId > 0 && !HotelWorldConfigs.empty() &&
         std::none_of(HotelWorldConfigs.begin(), HotelWorldConfigs.end(), [=](auto& row) { return row.WorldId > worldId; });
}

bool HotelConfigManager::IsLoopLevel(int levelId) const {
  auto map = MapConfigDic.Find(levelId / 1000);
  return !map || levelId % 1000 > (*map)->LevelCount;
}

bool HotelConfigManager::IsLoopLevelNotLastMap(int levelId) const {
  int mapId = levelId / 1000;
  return IsLoopLevel(levelId) && !(MapConfigDic.Has(mapId) && IsTheLastMap(mapId));
}

}  // namespace Vantrel::Config
