// The tables that designers write. Files are objects of tables, tables are lists of rows:
//
//   {"worlds": [{"WorldId": 1, "CoinId": 201}], "maps": [...]}
//
// A new table is a row class (game_rows.h, world_rows.h), a line in the file's class in hotel_config_manager.cpp, and the
// field here that gives it to the game. Rows stay where they are for the whole run, also when their file is loaded again.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/config/game_rows.h"
#include "game/config/world_rows.h"
#include "game/framework/manager.h"

namespace Vantrel::Config {

class HotelConfigManager : public Manager<HotelConfigManager> {
 public:
  template <class T>
  using Rows = std::span<const T>;  // in the file's order

  // Load or load again. A missing file is logged; a damaged one throws what is wrong. Either way all stays as it was.
  void InitGameConfigs();
  void InitWorldConfigs();

  // ---- the game file
  const Config::HotelGlobalConfig* HotelGlobalConfig = nullptr;  // nullptr until it is loaded
  Rows<HotelItemConfig> HotelItemConfigs;
  engine::OrderedMap<int, const HotelNotificationConfig*> HotelNotificationConfigs;
  const HotelItemConfig* GetData_ItemsConfig(int id) const;  // nullptr when there is none, as all look-ups

  // ---- the world file
  Rows<HotelWorldConfig> HotelWorldConfigs;
  Rows<HotelWorldMapConfig> HotelWorldMapConfigs;
  engine::OrderedMap<int, const HotelWorldConfig*> WorldConfigDic;
  engine::OrderedMap<int, const HotelWorldMapConfig*> MapConfigDic;
  engine::OrderedMap<int, std::vector<const HotelWorldMapConfig*>> WorldMapsCofnigDic;  // by world
  const HotelWorldMapConfig* GetNextHotelMapConfig(int mapId) const;  // the last map's next is itself
  bool IsTheLastMap(int mapId) const;
  bool IsTheLastWorld(int worldId) const;
  bool IsLoopLevel(int levelId) const;  // one that repeats an earlier one, or of no known map
  bool IsLoopLevelNotLastMap(int levelId) const;  // such a one is no progress in live events; in the last map it is

 private:
  template <class T>
  const T* Load(const std::string& path, const std::string& key);
  std::vector<std::shared_ptr<const void>> files_;  // all that were ever loaded
};

}  // namespace Vantrel::Config
