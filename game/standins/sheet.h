// How the sheets of test services come and go: over all windows, from the lower edge.
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/pointer.h"
#include "game/ui/windows/ui_root.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

inline void RaiseSheet(UIWindowController* window) {
  UIRoot::Instance().KeepOnTop(window->node, WindowLayer::Notice);
  const Ref<Node> sheet = window->GetItem("Sheet");
  const float place = sheet->position.y;
  sheet->position.y = -sheet->size.y;
  MoveYTo(sheet, place, 0.25f)->SetUnscaled();
}

inline void SinkSheet(UIWindowController* window) {  // and closes the window
  const Ref<Node> sheet = window->GetItem("Sheet");
  SetTakesTaps(sheet, false);
  MoveYTo(sheet, -sheet->size.y, 0.2f)->SetUnscaled()->OnDone([window] { window->CloseWindowWithinUIMgr(true); });
}

}  // namespace Vantrel
