#include "tools/play/new_game.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/platform/preferences.h"
#include "game/config/hotel_config_manager.h"
#include "game/player/first_profile.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/ui/windows/system_windows.h"

namespace Vantrel {

bool BeginNewGame(unsigned seed, std::int64_t now) {
  ThePreferences().DeleteAll();
  Time() = Clock();
  Time().SetUtc(now);
  TheRandom() = Random(seed);
  static const Registrations windows = RegisterWindowHooks();
  StorageManager::Instance().Init();
  auto& tables = Config::HotelConfigManager::Instance();
  if (!tables.InitGameConfigs() || !tables.InitWorldConfigs()) return false;
  SeedFirstProfile();
  return true;
}

}  // namespace Vantrel
