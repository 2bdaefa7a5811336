#include "game/live/pass/windows/help_windows.h"

#include <algorithm>

#include "engine/scene/tween.h"
#include "game/framework/ui_effects.h"
#include "game/live/pass/windows/pass_ui.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {

COMPONENT(BattlePassMainHelpController);
COMPONENT(BattlePassExpHelpController);
COMPONENT(BattlePassLevelUpController);

constexpr float kNextRises = 0.12f, kRiseSeconds = 0.25f, kLevelSeconds = 1.6f;

void BattlePassMainHelpController::PrivateAwake() { BindCancel(*this, ""); }
void BattlePassMainHelpController::OnOpenWindow(const Arguments&) {
  AudioManager::PlaySound("sfx_bp_help");
  float wait = 0;
  for (const Ref<Node>& card : GetItem("Root/Cards")->Children()) {
    card->scale = {0, 0, 1};
    ScaleTo(card, 1, kRiseSeconds)->SetDelay(wait)->SetEase(Ease::OutBack);
    wait += kNextRises;
  }
}

void BattlePassExpHelpController::PrivateAwake() { BindCancel(*this, "Root/CloseButton"); }
void BattlePassExpHelpController::OnOpenWindow(const Arguments&) {
  AudioManager::PlaySound("sfx_bp_topoints");
  TweenOpen(GetItem("Root"));
}

void BattlePassLevelUpController::PrivateAwake() {
  Pass().CloseWithTables(this);
  BindWayOut("", [this](auto&) { Close(); }, false);
}

void BattlePassLevelUpController::Show(int level) {
  AudioManager::PlaySound("sfx_Easterday_unlock03");
  closes_ = false;
  const int shown = std::min(level, Pass().maxLevel());
  SetText("Root/Shield/Text", Cat(shown));
  const auto* row = Pass().config().rewards.Find(&Config::BattlePassRewardsConfig::level, level - 1);  // that it has opened
  SetShown("Root/Items", row != nullptr);
  if (row) {
    ShowSum(GetItem("Root/Items/Free"), *row, false);
    ShowSum(GetItem("Root/Items/Gold"), *row, true);
    SetShown("Root/Items/Gold/Lock", !Pass().goldenTicketState());
  }
  Ref<Node> shield = GetItem("Root/Shield");
  shield->scale = {1.6f, 1.6f, 1};
  ScaleTo(shield, 1, 0.2f);
  TweenOpen(GetItem("Root"));
  Delay(this, kLevelSeconds, [this] { Close(); });
}

void BattlePassLevelUpController::Close() {
  if (!std::exchange(closes_, true)) CloseWithTween(GetItem("Root"));
}

}  // namespace Vantrel
