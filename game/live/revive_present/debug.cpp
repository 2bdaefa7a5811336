// Debug commands for the gift of a second chance, whose picture is a pinwheel.
#include "game/config/item_ids.h"
#include "game/debug/commands.h"
#include "game/live/revive_present/revive_present.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

static const FeatureCommands kPresents("Hotel", []() -> std::vector<DebugCfg> {
  return {
      {"GivePinwheel", AfterClosingWindows([] { UIManager::Instance().Open<RevivePresentUIController>(ItemId::kSecondChance); })},
      {"ForgetPresents", AfterClosingWindows([] {
         const int allItems = 0;
         PresentItemModel::CleanPresentInfo(allItems);
       })}};
});

}  // namespace Vantrel
