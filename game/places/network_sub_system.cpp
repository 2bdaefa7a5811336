#include "game/places/network_sub_system.h"

#include "engine/base/log.h"
#include "game/framework/game.h"
#include "game/resources/version_manager.h"
#include "game/server/api_manager.h"

namespace Vantrel {

constexpr float kLookAgain = 3, kAskAgain = 30;  // seconds

SUBSYSTEM(NetworkSubSystem);

void NetworkSubSystem::Init() {
  useNetwork_ = APIManager::Instance().HasNetwork();
  LogInfo("use network : ", useNetwork_);
}

void NetworkSubSystem::Update(float deltaTime) {
  if (useNetwork_ || isAsking_ || (untilLook_ -= deltaTime) > 0) return;
  untilLook_ = kLookAgain;
  VersionManager& versions = VersionManager::Instance();
  if (!APIManager::Instance().HasNetwork() || versions.OfflineMode) return;
  isAsking_ = true;
  versions.LoadRemoteVersionFile([](bool success) {
    if (!Instance) return;
    Instance->isAsking_ = false;
    Instance->useNetwork_ = success;
    Instance->untilLook_ = kAskAgain;
  });
}

}  // namespace Vantrel
