#include "game/ui/rewards/claim_reward.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/animation/effect.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/item_text.h"
#include "game/framework/event_names.h"
#include "game/player/hotel_item_model.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/effects/effect_manager.h"
#include "game/ui/rewards/reward_flight.h"

namespace Vantrel {

COMPONENT(ClaimRewardController);

constexpr float kFlySeconds = 1.2f, kRiseSeconds = 0.4f, kNextRises = 0.12f;

void ClaimRewardController::PrivateAwake() {
  BindWayOut("", [this](auto&) { OnClickAnywhere(); }, false);  // anywhere
}

static std::function<void()> Both(std::function<void()> first, std::function<void()> second) {
  if (!first || !second) return first ? first : second;
  return [first = std::move(first), second = std::move(second)] {
    first();
    second();
  };
}

void ClaimRewardController::Show(RewardBox box) {
  AudioManager::PlaySound(box.opens);
  if (std::exchange(isTaken_, false)) {
    rewards_.Clear();
    box_ = {};
  }
  box.onTake = Both(std::move(box_.onTake), std::move(box.onTake));
  box.onClose = Both(std::move(box_.onClose), std::move(box.onClose));
  box_ = std::move(box);
  for (auto& [id, cell] : cells_) cell->Destroy();
  cells_.clear();
  node->GetOrAdd<CanvasGroup>()->alpha = 1;
  for (std::size_t i = 0; i < std::min(box_.ids.size(), box_.counts.size()); ++i)
    if (box_.counts[i] > 0) rewards_[box_.ids[i]] += box_.counts[i];  // a price text may end with a ";"
  canClose_ = false;
  SetShown("Title", !box_.title.empty());
  SetText("Title/Text", box_.title);
  Ref<Animator> animator = node->Get<Animator>();
  if (!animator || !animator->Play(box_.purple ? "ClaimReward_Purple_appear" : "ClaimReward_Blue_appear")) OnBoxOpen();
}

void ClaimRewardController::OnChestLands() {
  if (Ref<Effect> burst = node->Find<Effect>("SpineBox/Burst")) burst->Play();
}

// Up to four in a bow over the chest, more in two rows, which are smaller.
constexpr int kInOneRow = 4;
constexpr Vec2 kBetween = {160, 160};
static int LongestRow(int count) { return count > kInOneRow ? (count + 1) / 2 : count; }
static Vec2 PlaceOf(int index, int count) {
  const int inRow = LongestRow(count), row = index / std::max(inRow, 1);
  const float last = static_cast<float>(std::min(inRow, count - row * inRow) - 1),
              aside = static_cast<float>(index % inRow) - last / 2;
  const float bow = count > kInOneRow ? 0 : aside * aside * 16,
              up = count > kInOneRow ? 72 - static_cast<float>(row) * kBetween.y : 0;
  return {aside * kBetween.x, up - bow};
}

void ClaimRewardController::OnBoxOpen() {
  Ref<Node> group = GetItem("RewardGroup");
  if (!group || !cells_.empty()) return;
  if (!box_.shows.empty()) AudioManager::PlaySound(box_.shows);
  const int count = static_cast<int>(rewards_.size());
  for (auto& [id, number] : rewards_) {
    Ref<Node> cell = MakeFromTemplate("UI/HotelUI/ClaimRewardItem", group);
    if (!cell) break;
    const int index = static_cast<int>(cells_.size());
    if (Ref<Image> icon = cell->Find<Image>("Root/ItemImage")) icon->picture = HotelItemModel::Instance().GetItemSprite(id);
    if (Ref<Label> text = cell->Find<Label>("Root/CountText")) text->SetText(GetItemText(id, number));
    const Vec2 place = PlaceOf(index, count);
    const float wait = static_cast<float>(index) * kNextRises;
    cell->position = {0, -200};  // out of the chest
    cell->scale = {0, 0, 1};
    MoveTo(cell, place, kRiseSeconds)->SetDelay(wait);
    ScaleTo(cell, 1, kRiseSeconds)->SetDelay(wait)->SetEase(Ease::OutBack);
    cells_.emplace_back(id, cell);
  }
  const float fits =
      std::min(count > kInOneRow ? 0.8f : 1, group->Size().x / (static_cast<float>(std::max(LongestRow(count), 1)) * kBetween.x));
  group->scale = {fits, fits, 1};
  canClose_ = true;
  EffectManager::Instance().Arrives(kRiseSeconds + kNextRises * static_cast<float>(count - 1));
}

void ClaimRewardController::OnClickAnywhere() {
  if (!std::exchange(canClose_, false)) return;
  if (box_.onTake) box_.onTake();
  bool feedback = true;  // of the first that has no counter
  for (auto& [id, cell] : cells_) {
    const eBoosterType kind = HotelItemModel::Instance().GetItemTypeById(id);
    const bool counted = kind == eBoosterType::Diamond || kind == eBoosterType::Coin || kind == eBoosterType::AutoConvertCoin ||
                         kind == eBoosterType::Energy || kind == eBoosterType::EnergyInfinite;
    FlyToCounter(id, *rewards_.Find(id), cell->WorldPosition(),
                 {.seconds = kFlySeconds, .to = TargetOf(kind), .hasSpark = counted || std::exchange(feedback, false)});
  }
  isTaken_ = true;
  node->GetOrAdd<CanvasGroup>()->alpha = 0;  // it still keeps taps from what lies below
  EffectManager::Instance().SetEndCallback(kFlySeconds,
                                           [window = Weak<ClaimRewardController>(this), onClose = box_.onClose, opened = Opened()] {
                                             if (window && window->Opened() == opened) window->CloseWindowWithinUIMgr(true);
                                             if (onClose) onClose();
                                           });
}

Ref<Node> ClaimRewardController::GetRectByItemID(int itemId) const {
  for (auto& [id, cell] : cells_)
    if (id == itemId) return cell;
  return nullptr;
}

Vec2 ClaimRewardController::TargetOf(eBoosterType kind) const {
  switch (kind) {
    case eBoosterType::Diamond: return box_.diamondTarget;
    case eBoosterType::Coin:
    case eBoosterType::AutoConvertCoin: return box_.coinTarget;
    case eBoosterType::Energy:
    case eBoosterType::EnergyInfinite: return box_.energyTarget;
    default: return box_.itemTarget;
  }
}

void ClaimRewardController::OnCloseWindow(bool) { Send(EventEnum::HOTEL_CLAIM_REWARD); }

}  // namespace Vantrel
