#include "game/lobby/serve_lobby.h"

#include "game/level/session/neighbours.h"
#include "game/lobby/delivery_window.h"
#include "game/lobby/fashion_window.h"
#include "game/lobby/main_ui.h"
#include "game/lobby/map_finished.h"
#include "game/lobby/neighbours.h"
#include "game/lobby/upgrade_window.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/world_check_model.h"
#include "game/world/world_neighbours.h"

namespace Vantrel {

LobbyNeighbours& TheLobbyNeighbours() {
  static LobbyNeighbours neighbours;
  return neighbours;
}

static bool OpenDelivery() {
  UIManager& windows = UIManager::Instance();
  if (windows.IsOpen<HotelUpgradeController>()) windows.Close<HotelUpgradeController>();  // it comes back afterwards
  return static_cast<bool>(windows.Open<HotelDeliveryController>());
}

void ServeLobby() {
  UIManager& windows = UIManager::Instance();
  TheLevelNeighbours().showMainScreen = [](bool shown) {
    if (shown) UIManager::Instance().Open<MainUIController>();
    else UIManager::Instance().Close<MainUIController>();
  };
  windows.changeHud = [](bool shown) {
    if (Ref<MainUIController> screen = UIManager::Instance().Find<MainUIController>()) screen->ChangeShow(shown);
  };
  WorldCheckModel::showMask = [](bool stepping) {
    Ref<MainUIController> screen = UIManager::Instance().Find<MainUIController>();
    if (!screen) return;
    screen->SetIsDoCheck(stepping);
    if (!stepping) screen->SetIsShowGift(false);  // a chest that never opened must not keep the player out
  };
  worldNeighbours.openMapFinished = [](int map) {
    return static_cast<bool>(UIManager::Instance().Open<HotelMapFinishedController>(map));
  };
  worldNeighbours.mayOpenDelivery = [] {
    return !WorldCheckModel::isGuideRunning() &&
           UIManager::Instance().OnlyThisUIOpen({MainUIController::kWindow.path, HotelUpgradeController::kWindow.path});
  };
  worldNeighbours.openDelivery = OpenDelivery;
  worldNeighbours.openUpgrade = [](int facility, bool pointsAtButton) {
    return static_cast<bool>(UIManager::Instance().Open<HotelUpgradeController>(facility, pointsAtButton));
  };
  worldNeighbours.openOutfitObtained = [](int item, std::function<void()> done) {
    UIManager::Instance().Open<UIPurchaseFashionController>(item, std::move(done));
  };
}

}  // namespace Vantrel
