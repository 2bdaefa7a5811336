// Something is still being built. The smallest window there is: docs/windows.md begins with it.
#include "game/framework/ui_effects.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UIInDevelopingController : public UIWindowController {
  DESCRIBED(UIInDevelopingController, UIWindowController);

 public:
  void PrivateAwake() override {
    BindWayOut("BtnClose", [this](auto&) { CloseWindowWithinUIMgr(true); });
  }
  void OnOpenWindow(const Arguments&) override {
    for (const char* part : {"Root", "BtnClose"}) CommonUtils::TweenOpen(GetItem(part));
  }
};
COMPONENT(UIInDevelopingController);

}  // namespace Vantrel
