// Which row a level has. A map has LevelCount designed levels; those behind them, up to LevelLimit, go over its last
// LoopLevelCount ones again and again, each round a bit harder. When all are done, the last round stays open for good.
#include <algorithm>

#include "engine/base/log.h"
#include "game/config/hotel_config_manager.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel::Config {
namespace {

std::shared_ptr<StorageHotelMap> Progress(int mapId) {
  return StorageManager::Instance().GetStorage<StorageHotel>().Maps().Find(
      [=](const StorageHotelMap& map) { return map.MapId() == mapId; });
}

const HotelWorldMapConfig* MapOf(const WorldTables& world, int levelId) {
  auto map = world.MapConfigDic.Find(levelId / 1000);
  return map ? *map : nullptr;
}

// The designed level that one behind them repeats; itself when it is one.
int BaseLevel(const HotelWorldMapConfig& map, int levelId) {
  int behind = levelId % 1000 - map.LevelCount;
  if (behind <= 0 || map.LoopLevelCount < 1) return levelId;
  return map.MapId * 1000 + map.LevelCount - map.LoopLevelCount + (behind - 1) % map.LoopLevelCount + 1;
}

}  // namespace

bool HotelConfigManager::IsLoopLevel(int levelId) const {
  const HotelWorldMapConfig* map = MapOf(*this, levelId);
  return !map || levelId % 1000 > map->LevelCount;
}

bool HotelConfigManager::IsLoopLevelNotLastMap(int levelId) const {
  return IsLoopLevel(levelId) && !(MapOf(*this, levelId) && IsTheLastMap(levelId / 1000));
}

int HotelConfigManager::GetLoopLevelId(int levelId) const {
  const HotelWorldMapConfig* map = MapOf(*this, levelId);
  if (!map || map->LoopLevelCount < 1) return 0;
  int behind = std::max(0, levelId % 1000 - map->LevelCount);
  int round = (behind + map->LoopLevelCount - 1) / map->LoopLevelCount;
  return std::min(round, static_cast<int>(HotelLoopLevelConfigs.size()));
}

const HotelLoopLevelConfig* HotelConfigManager::GetHotelLoopLevelConfigById(int id) const {
  return HotelLoopLevelConfigs.Find(&HotelLoopLevelConfig::Id, id);
}

const Table<HotelLevelConfig>& HotelConfigManager::GetLevelConfigs(LevelDifficulty difficulty) const {
  if (difficulty == LevelDifficulty::Easy) return HotelEasyLevelConfigs;
  return difficulty == LevelDifficulty::Hard ? HotelHardLevelConfigs : HotelLevelConfigs;
}

const Table<HotelLevelConfig>& HotelConfigManager::GetAllLevelConfigs(LevelDifficulty difficulty) const {
  if (difficulty == LevelDifficulty::Easy) return AllHotelEasyLevelConfigs;
  return difficulty == LevelDifficulty::Hard ? AllHotelHardLevelConfigs : AllHotelLevelConfigs;
}

// Nothing when the tables lack something that it needs; `wrong` tells what, unless the level was simply never designed.
std::optional<HotelLevelConfig> HotelConfigManager::GetAnyHotelLevelConfigById(int levelId, LevelDifficulty difficulty,
                                                                               std::string& wrong) const {
  const HotelWorldMapConfig* map = MapOf(*this, levelId);
  if (!map) return std::nullopt;
  int baseId = BaseLevel(*map, levelId);
  const HotelLevelConfig* base = GetLevelConfigs(difficulty).Find(&HotelLevelConfig::LevelId, baseId);
  if (!IsLoopLevel(levelId)) return base ? std::optional(*base) : std::nullopt;

  const HotelLoopLevelConfig* loop = GetHotelLoopLevelConfigById(GetLoopLevelId(levelId));
  int lastId = map->MapId * 1000 + map->LevelCount;
  const HotelLevelConfig* last = GetLevelConfigs(difficulty).Find(&HotelLevelConfig::LevelId, lastId);
  if (map->LoopLevelCount < 1) wrong = "its LoopLevelCount is 0";
  else if (!loop) wrong = "the table looplevel has no row for it";
  else if (!base || !last) wrong = Cat("there is no level ", base ? lastId : baseId);
  else if (base->RoomStayTime.size() < 2) wrong = Cat("RoomStayTime of level ", baseId, " is no range");
  else if (loop->RoomStayTime.size() < 2) wrong = Cat("RoomStayTime of looplevel ", loop->Id, " is no range");
  if (!wrong.empty()) return std::nullopt;

  HotelLevelConfig level = *base;
  level.LevelId = levelId;
  level.LevelNumber = levelId % 1000;
  level.RoomStayTime = {base->RoomStayTime[0] + loop->RoomStayTime[0], base->RoomStayTime[1] + loop->RoomStayTime[1]};
  level.GuestCount += loop->GuestCount;
  level.TimeOut += loop->Timeout;
  level.RoomServiceLimit += loop->RoomServiceLimit;
  level.GoldOrderCount = 0;
  const int more[] = {loop->ObjectiveValue0, loop->ObjectiveValue1, loop->ObjectiveValue2, loop->ObjectiveValue3};
  if (level.ObjectiveType >= 0 && level.ObjectiveType < 4) level.ObjectiveValue += more[level.ObjectiveType];
  level.Chapter = last->Chapter + loop->Id;

  int place = baseId - (lastId - map->LoopLevelCount);  // in its round, from 1
  const std::string* rewards[] = {&loop->Reward1, &loop->Reward2, &loop->Reward3};
  std::size_t i = std::find(loop->Chapter.begin(), loop->Chapter.end(), place) - loop->Chapter.begin();
  level.Reward = i < loop->Chapter.size() && i < 3 ? *rewards[i] : "";
  return level;
}

void HotelConfigManager::CreateAllHotelLevelConfigs() {
  const HotelWorldMapConfig* map = MapOf(*this, MapId * 1000);
  auto create = [&](LevelDifficulty difficulty) {
    std::vector<HotelLevelConfig> levels;
    std::string wrong, told;
    for (int number = 1; map && number <= map->LevelLimit; ++number) {
      wrong.clear();
      if (auto level = GetAnyHotelLevelConfigById(MapId * 1000 + number, difficulty, wrong)) levels.push_back(std::move(*level));
      if (!wrong.empty() && wrong != told) LogError("level ", MapId * 1000 + number, " can't be made: ", told = wrong);
    }
    return Table(std::move(levels));
  };
  AllHotelEasyLevelConfigs = create(LevelDifficulty::Easy);
  AllHotelLevelConfigs = create(LevelDifficulty::Normal);
  AllHotelHardLevelConfigs = create(LevelDifficulty::Hard);
}

const HotelLevelConfig* HotelConfigManager::GetHotelLevelConfigById(int levelId, LevelDifficulty difficulty) const {
  const HotelWorldMapConfig* map = MapOf(*this, levelId);
  if (map && map->LoopLevelCount >= 1) {
    int last = map->MapId * 1000 + map->LevelLimit;
    auto progress = Progress(map->MapId);
    if (levelId > last || (levelId == last && progress && progress->IsCleanLevel())) {  // beyond: a newer game has more levels
      int turn = progress ? progress->OverLevelCount() % map->LoopLevelCount : 0;
      levelId = last - map->LoopLevelCount + (turn ? turn : map->LoopLevelCount);
    }
  }
  return GetAllLevelConfigs(difficulty).Find(&HotelLevelConfig::LevelId, levelId);
}

const HotelLevelConfig* HotelConfigManager::GetHotelLevelConfigById(int levelId) const {
  return GetHotelLevelConfigById(levelId, GetLevelDifficult(levelId));
}

float HotelConfigManager::GetDefaultFailTime(int levelId) const {
  const HotelLevelConfig* level = GetHotelLevelConfigById(levelId, LevelDifficulty::Normal);
  return level ? level->DefaultFailTime : 0;
}
float HotelConfigManager::GetDefaultCoinCost(int levelId) const {
  const HotelLevelConfig* level = GetHotelLevelConfigById(levelId, LevelDifficulty::Normal);
  return level ? level->DefaultCoinCost : 0;
}

// A chapter that lies behind the last reward looks like the nearest one before it that has a reward.
std::vector<LevelChapterConfig> HotelConfigManager::GetLevelChapterLevelCfgs(int chapter, LevelDifficulty difficulty) const {
  OrderedMap<int, const HotelLevelConfig*> lastOf;
  for (const HotelLevelConfig& row : GetAllLevelConfigs(difficulty)) lastOf[row.Chapter] = &row;
  int from = std::min(chapter, 1);
  for (const auto& [number, last] : lastOf)
    if (number <= chapter && !last->Reward.empty()) from = std::max(from, number);
  std::vector<LevelChapterConfig> levels;
  for (const HotelLevelConfig& row : GetAllLevelConfigs(difficulty))
    if (row.Chapter == from) levels.push_back({MapId, row.LevelId, row.LevelNumber, row.Chapter, row.Reward});
  int offset = static_cast<int>(levels.size()) * (chapter - from);
  for (LevelChapterConfig& level : levels) {
    level.Chapter = chapter;
    level.LevelNumber += offset;
    level.LevelId += offset;
  }
  return levels;
}

std::vector<SpecialGuestConfig> HotelConfigManager::GetSpecialGuestConfigs(int levelId) const {
  const HotelWorldMapConfig* map = MapOf(*this, levelId);
  std::vector<SpecialGuestConfig> guests;
  if (!map) return guests;
  for (const SpecialGuestConfig& row : SpecialGuestConfigs) {
    if (row.LevelId != BaseLevel(*map, levelId)) continue;
    guests.push_back(row);
    guests.back().LevelId = levelId;
  }
  return guests;
}

const DynamicDifficultyConfig* HotelConfigManager::GetDynamicDifficultyConfigByLevel(int levelId) const {
  auto progress = Progress(levelId / 1000);
  int fails = progress ? progress->LevelFailureCount().Get(levelId) : 0;
  return DynamicDifficultyConfigs.Find([=](const DynamicDifficultyConfig& row) {
    return row.FailRange.size() >= 2 && row.FailRange[0] <= fails && fails <= row.FailRange[1];
  });
}

}  // namespace Vantrel::Config
