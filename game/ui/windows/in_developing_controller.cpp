#include "game/framework/ui_effects.h"
#include "game/ui/windows/system_windows.h"

namespace Vantrel {

COMPONENT(UIInDevelopingController);

void UIInDevelopingController::PrivateAwake() {
  BindCloseButton("BtnClose", [this](auto&) { CloseWindowWithinUIMgr(kDestroy); });
}

void UIInDevelopingController::OnOpenWindow(const Arguments&) {
  for (const char* part : {"Root", "BtnClose"}) TweenOpen(GetItem(part));
}

}  // namespace Vantrel
