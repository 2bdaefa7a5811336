#include "game/framework/notices.h"

#include <utility>

namespace Vantrel {

void OpenCommonConfirmWindow(const NoticeUIData& data) { TheNeighbours().openNotice(data); }
void ShowHint(const std::string& text) { TheNeighbours().showHint(text); }

constexpr char kWaiting[] = "Common/Waiting";
void ShowUIWaiting(float timeout, std::function<void()> onTimeout) { TheNeighbours().showWaiting(timeout, std::move(onTimeout)); }
void HideUIWaiting() { TheNeighbours().closeWindow(kWaiting); }
bool IsUIWaiting() { return TheNeighbours().isWindowOpen(kWaiting); }

}  // namespace Vantrel
