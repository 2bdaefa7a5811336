#include "game/level/session/hooks.h"

#include "engine/base/text.h"
#include "game/framework/ui_effects.h"
#include "game/level/session/view_hooks.h"

namespace Vantrel {

LevelHooks& TheLevelHooks() {
  static LevelHooks hooks;
  return hooks;
}
LevelViewHooks& TheLevelViewHooks() {
  static LevelViewHooks hooks;
  return hooks;
}

void ShowLevelWidgets(const Ref<Node>& window, int levelId, LevelWidgetPlace place) {
  int slotNumber = 1;
  for (const auto& [event, show] : TheLevelHooks().widgets.All()) {
    Ref<Node> slot = window->Find(Cat("EventGroup/Point", slotNumber));
    const bool isUsed = slot && (*show)(slot, levelId, place);
    if (!isUsed) continue;
    TweenOpen(slot);
    ++slotNumber;
  }
}

}  // namespace Vantrel
