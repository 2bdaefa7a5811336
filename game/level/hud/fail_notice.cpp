#include "game/level/hud/fail_notice.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/scene/component_class.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/nodes/rectangles.h"
#include "game/level/hotel.h"
#include "game/level/hud/chance_window.h"
#include "game/level/hud/game_ui.h"
#include "game/level/hud/goals.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {

COMPONENT(LevelFailShortController);

constexpr float kPlaceSeconds = 2, kTipSeconds = 2.2f, kCloseSeconds = 0.7f;
constexpr float kGuestsMiddle = 86;
constexpr float kHole = 90, kHoleShrinksFrom = 1.5f, kHoleSeconds = 0.25f;

void LevelFailShortController::Show() {
  const HotelLevelCollection& level = *TheHotel().level;
  Ref<Node> objectives = GetItem("Root/FailTips/GoalGroup/Objectives");
  std::vector<eFaildConditionType> met = level.FailReasons;
  std::sort(met.begin(), met.end());
  if (!met.empty()) met.resize(1);  // one is enough
  const char* words = met.empty() ? "UI_level_fail_goal" : Goals::RuleOf(met[0]).broken;
  if (Ref<Label> text = GetItem<Label>("Root/FailTips/DescribeText")) text->SetTerm(words);
  Goals::ShowGoal(objectives->Find("MainObjective"), met.empty() ? level.CompleteCondition : eConditionType::None);
  Goals::ShowRules(objectives, met);

  SetShown("Root/FailTips", false);
  mask_ = GetItem<Image>("Veil")->material;
  ShowPlace();
  Sequence(this)
      ->AppendPause(kPlaceSeconds)
      ->Append([this] { ShowTips(); })
      ->AppendPause(kTipSeconds)
      ->Append([this] {
        if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("LevelFailShort_disappear");
      })
      ->AppendPause(kCloseSeconds)
      ->Append([this] {
        OpenLevelChanceUI();
        CloseWithTween(GetItem("Root"));
      })
      ->SetUnscaled();
}

// Where the guest stands, the thrown thing lay, or what wasn't reached is counted.
void LevelFailShortController::ShowPlace() {
  const FailData& failed = TheHotel().level->TheFailData;
  Ref<HotelGameUIController> hud = TheHotel().hud;
  Vec2 place = failed.FailPosition;
  bool guest = failed.FailGuest && failed.FailGuest->Needs;
  if (guest) place = failed.FailGuest->node->ToWorld(Vec2{0, kGuestsMiddle});
  else if (failed.FailType == eFaildConditionType::None && hud) place = hud->ObjectiveIcon->node->WorldPosition();
  Ref<Node> ring = GetItem("Root/Circle");
  ring->SetActive(place != Vec2{});
  if (!ring->Active()) return;
  ring->position = WorldToCanvasPos(ring->Parent(), place);
  mask_->Set("_Center", Colour{ring->position.x, ring->position.y, 0, 0});
  float rest = kHole / (ring->Size().x / 2);
  auto open = [this, ring, rest](float size) {
    ring->scale = {rest * size, rest * size, 1};
    mask_->Set("_Silder", kHole * size);
  };
  open(kHoleShrinksFrom);
  TweenValue<float>(this, [] { return kHoleShrinksFrom; }, open, 1, kHoleSeconds)->SetEase(Ease::OutBack)->SetUnscaled();
  AudioManager::PlaySound("sfx_ui_Common_Guide");
  SetShown("Root/Timer", guest && failed.NeedsSprite);
  if (Ref<Image> thing = GetItem<Image>("Root/Timer/ItemImage")) thing->picture = failed.NeedsSprite;
  GetItem("Root/Timer")->position = ring->position;
}

void LevelFailShortController::ShowTips() {
  for (const char* gone : {"Root/Circle", "Root/Timer"}) SetShown(gone, false);
  mask_->Set("_Silder", 0);
  SetShown("Root/FailTips", true);
  if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("LevelFailShort_appear");
}

}  // namespace Vantrel
