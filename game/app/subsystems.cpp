// What the start sets up once all services are there. Their place in the order of all stands in game/framework/game.cpp.
#include "engine/ui/pointer.h"
#include "game/framework/game.h"
#include "game/framework/path_manager.h"
#include "game/level/hotel.h"
#include "game/level/hud/game_ui.h"
#include "game/level/scene/level_window.h"
#include "game/lobby/main_ui.h"
#include "game/resources/download_manager.h"
#include "game/sdk/base/table_manager.h"
#include "game/session/set_model.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

// How the services below the game are set up for it.
class SDKManagerPack : public GlobalSystem<SDKManagerPack>, public IInitable {
 public:
  void Init() override {
    TableManager::Instance().InitLocation(PathManager::jsonConfigPath);
    DownloadManager::Instance().SetMaxDownloadsCount(1);
  }
  void Release() override {}
};
SUBSYSTEM(SDKManagerPack);

// Language and settings once more, when all subsystems are there.
class CookingSubSystem : public GlobalSystem<CookingSubSystem>, public IStart {
 public:
  void Start() override {
    LocalizationManager::Instance().MatchLanguage();
    SetModel::Instance().Init();
  }
};
SUBSYSTEM(CookingSubSystem);

// Two thumbs play, and two fingers look around. A window takes one: else it could be closed and bought from at once.
class GameSettingSubSystem : public GlobalSystem<GameSettingSubSystem>, public IStart, public IUpdatable {
 public:
  void Start() override { SetManyFingers(false); }
  void Update(float) override {
    static const std::vector<std::string> kBesideTheMap = {HotelGameUIController::kWindow.path, MainUIController::kWindow.path};
    const bool free = TheHotel().map && UIManager::Instance().OnlyThisUIOpen(kBesideTheMap);
    if (std::exchange(mapIsFree_, free) != free) SetManyFingers(free);
  }

 private:
  bool mapIsFree_ = false;
};
SUBSYSTEM(GameSettingSubSystem);

}  // namespace Vantrel
