#include "game/guide/help_window.h"

namespace Vantrel {

COMPONENT(HotelGameHelpUIController);

void HotelGameHelpUIController::PrivateAwake() {
  BindClick(node, [this](auto&) { CloseWindowWithinUIMgr(true); });
}

}  // namespace Vantrel
