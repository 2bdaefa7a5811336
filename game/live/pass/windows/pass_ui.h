// What several windows of the pass need.
#pragma once

#include <string>
#include <string_view>

#include "game/live/pass/pass_model.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

inline BattlePassActivityModel& Pass() { return BattlePassActivityModel::Instance(); }

// The window's cross, or "" for a tap anywhere: its panel "Root" pops away.
void BindCancel(UIWindowController& window, std::string_view button, bool destroy = true);
void BindCancelBeside(UIWindowController& window);  // for a tap beside that panel
void CloseWithPass(UIWindowController& window);     // for one that sells something of it
void ShowBadge(const Ref<Node>& badge, int level, bool isReached = true);  // its picture and, in "Text", the number
void ShowSum(const Ref<Node>& card, const Config::BattlePassRewardsConfig& row, bool gold);  // BattlePassSum.layout
Picture PictureOf(const Config::BattlePassRewardsConfig& row, bool gold);
std::string CountOf(const Config::BattlePassRewardsConfig& row, bool gold);  // "" of chests

bool IsOutfit(int item);  // what players want most

// What is in a present that can't be claimed yet, or how to get it.
void ShowPassTip(const Config::BattlePassRewardsConfig& row, bool gold, const Ref<Node>& at);
// The chest opens, and what was in it flies to its counters.
void OpenPassChest(const PassClaim& claim, const std::function<void()>& shown);

}  // namespace Vantrel
