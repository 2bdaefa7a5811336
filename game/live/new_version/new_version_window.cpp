#include "game/live/new_version/new_version_window.h"

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/config/counted_items.h"
#include "game/config/hotel_config_manager.h"
#include "game/config/item_text.h"
#include "game/framework/ui_effects.h"
#include "game/live/new_version/new_version_model.h"
#include "game/player/hotel_item_model.h"
#include "game/ui/rewards/reward_flight.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/world_check_model.h"

namespace Vantrel {

COMPONENT(NewVersionRewardController);

constexpr float kFlySeconds = 1.2f;

bool NewVersionModel::TryShowReward() { return Reward() && UIManager::Instance().Open<NewVersionRewardController>(); }

void NewVersionRewardController::PrivateAwake() {
  BindWayOut("Root/Main/ClaimButton", [this](auto&) { Claim(); });
  const Config::NewVersionRewardConfig* reward = NewVersionModel::Instance().Reward();
  Ref<Node> pattern = GetItem("Root/Main/MainGroup/Rewards/Reward01");
  if (!pattern || !reward) return;
  pattern->SetActive(false);
  for (const auto& [item, count] : Counted(reward->BundleItemList, reward->BundleItemCountList)) {
    Present present{item, count, pattern->Clone(pattern->Parent())};
    present.cell->SetActive(true);
    if (Ref<Image> icon = present.cell->Find<Image>("IconImage"))
      icon->picture = HotelItemModel::Instance().GetItemSprite(present.item);
    if (Ref<Label> text = present.cell->Find<Label>("CountText")) text->SetText(GetItemText(present.item, present.count));
    presents_.push_back(std::move(present));
  }
}

void NewVersionRewardController::OnOpenWindow(const Arguments&) {
  if (!NewVersionModel::Instance().Reward()) return CloseWindowWithinUIMgr(true);
  TweenOpen(GetItem("Root"));
  if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("NewVersionReward_appear");
}

void NewVersionRewardController::Claim() {
  SetTakesTaps(node, false);
  if (!NewVersionModel::Instance().Claim()) return CloseWithTween(GetItem("Root"));
  bool hasSpark = true;
  for (const Present& present : presents_)
    FlyToCounter(present.item, present.count, present.cell->WorldPosition(),
                 {.seconds = kFlySeconds, .hasSpark = std::exchange(hasSpark, false)});
  TweenClose(GetItem("Root"), [this] { SetShown("Root", false); });
  Delay(this, kFlySeconds, [this] { CloseWindowWithinUIMgr(true); });
}

void NewVersionRewardController::OnCloseWindow(bool) { WorldCheckModel::Instance().ContinueCheck(); }

}  // namespace Vantrel
