#include "game/guide/help_window.h"

namespace Vantrel {

COMPONENT(HotelGameHelpUIController);

void HotelGameHelpUIController::PrivateAwake() {
  BindWayOut("", [this](auto&) { CloseWindowWithinUIMgr(true); });  // anywhere
}

}  // namespace Vantrel
