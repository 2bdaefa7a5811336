#include "game/guide/help_window.h"

#include "game/framework/ui_effects.h"

namespace Vantrel {

COMPONENT(HotelGameHelpUIController);

void HotelGameHelpUIController::PrivateAwake() {
  for (const char* way : {"Panel/CloseButton", ""})  // or anywhere
    BindWayOut(way, [this](auto&) { CloseWithTween(GetItem("Panel")); });
}

void HotelGameHelpUIController::OnOpenWindow(const Arguments&) { TweenOpen(GetItem("Panel")); }

}  // namespace Vantrel
