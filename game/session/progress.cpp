#include "game/session/progress.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "game/config/hotel_config_manager.h"
#include "game/sdk/storage/records/cook.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

constexpr char kResetDecoFlag[] = "Home_IsPlayANewGameResetDecoFlag";

static StorageHotel& Hotel() { return StorageManager::Instance().GetStorage<StorageHotel>(); }
static StorageCook& Cook() { return StorageManager::Instance().GetStorage<StorageCook>(); }

int PlayerProgress::MaxWorldID() {
  const auto& knownMaps = Config::HotelConfigManager::Instance().MapConfigDic;
  int highestMapId = 0;
  for (const auto& map : Hotel().Maps().items()) {
    const bool isKnown = knownMaps.Has(map->MapId());  // false if a newer version of the game unlocked the map
    if (map->Unlock() && isKnown) highestMapId = std::max(highestMapId, map->MapId());
  }
  if (!highestMapId) LogError("the player has no unlocked map");
  return highestMapId / 10;  // map 21 is in world 2
}

int PlayerProgress::MaxLevel() { return Hotel().MaxLevel(); }
void PlayerProgress::SetMaxLevel(int levelId) { Hotel().SetMaxLevel(levelId); }
int PlayerProgress::WorldIdMax() { return std::max(1, Cook().MaxWorld()); }
void PlayerProgress::SetWorldIdMax(int worldId) { Cook().SetMaxWorld(worldId); }
int PlayerProgress::MaxRoundId() { return Cook().MaxUnlockRoundId(); }
void PlayerProgress::SetMaxRoundId(int roundId) { Cook().SetMaxUnlockRoundId(roundId); }
int PlayerProgress::LastFightLevelId() { return Cook().LastLevel(); }
void PlayerProgress::SetLastFightLevelId(int levelId) { Cook().SetLastLevel(levelId); }
bool PlayerProgress::IsPlayANewGameResetDecoFlag() { return ThePreferences().Int(kResetDecoFlag) == 1; }
void PlayerProgress::SetIsPlayANewGameResetDecoFlag(bool flag) { ThePreferences().SetInt(kResetDecoFlag, flag); }

}  // namespace Vantrel
