#include "engine/graphics/canvas.h"
#include "game/framework/neighbours.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/cut_scene.h"
#include "game/ui/windows/notice_controller.h"
#include "game/ui/windows/system_windows.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"
#include "game/ui/windows/waiting.h"

namespace Vantrel {

void ServeWindows() {
  SetSortingLayers({"Map", ""});  // a hotel lies below all windows, whatever is drawn in front there
  Neighbours& ask = TheNeighbours();
  ask.shieldInput = [](bool shown) {
    UIRoot& root = UIRoot::Instance();
    root.KeepOnTop(root.Shield);
    root.Shield->SetActive(shown);
  };
  ask.showWaiting = [](float seconds, std::function<void()> onTimeout) {
    UIManager::Instance().Open<UIWaitingController>(seconds, std::move(onTimeout));
  };
  ask.openWindow = [](const std::string& path) { UIManager::Instance().OpenWindow(path); };
  ask.closeWindow = [](const std::string& path) { UIManager::Instance().CloseWindow(path, true); };
  ask.isWindowOpen = [](const std::string& path) { return UIManager::Instance().IsWindowOpen(path); };
  ask.showTransition = [] { UIManager::Instance().Open<UITransitionController>(); };
  ask.localise = [](const std::string& term) { return LocalizationManager::Instance().GetLocalizedString(term); };
  ask.showHint = [](const std::string& text) { UIManager::Instance().Open<UIPublicTextFlyController>(text); };
  ask.openNotice = [](const NoticeUIData& data) { UIManager::Instance().Open<NoticeController>(data); };
}

}  // namespace Vantrel
