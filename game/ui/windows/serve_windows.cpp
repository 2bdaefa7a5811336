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

Answers ServeWindows() {
  Answers answers;
  SetSortingLayers({"Map", ""});  // a hotel lies below all windows, whatever is drawn in front there
  Neighbours& ask = TheNeighbours();
  answers += ask.shieldInput.Answer([](bool shown) {
    UIRoot& root = UIRoot::Instance();
    root.KeepOnTop(root.Shield);
    root.Shield->SetActive(shown);
  });
  answers += ask.showWaiting.Answer([](float seconds, std::function<void()> onTimeout) {
    UIManager::Instance().Open<UIWaitingController>(seconds, std::move(onTimeout));
  });
  answers += ask.openWindow.Answer([](const std::string& path) { UIManager::Instance().OpenWindow(path); });
  answers += ask.closeWindow.Answer([](const std::string& path) { UIManager::Instance().CloseWindow(path, true); });
  answers += ask.isWindowOpen.Answer([](const std::string& path) { return UIManager::Instance().IsWindowOpen(path); });
  answers += ask.showTransition.Answer([] { UIManager::Instance().Open<UITransitionController>(); });
  answers += ask.localise.Answer([](const std::string& term) { return Localised(term); });
  answers += ask.showHint.Answer([](const std::string& text) { UIManager::Instance().Open<UIPublicTextFlyController>(text); });
  answers += ask.openNotice.Answer([](const NoticeUIData& data) { UIManager::Instance().Open<NoticeController>(data); });
  return answers;
}

}  // namespace Vantrel
