#include "game/live/pass/windows/pass_ui.h"

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/item_text.h"
#include "game/player/hotel_item_model.h"
#include "game/ui/rewards/claim_reward.h"
#include "game/ui/windows/pointer_listener.h"
#include "game/ui/windows/tip_box.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_utils.h"

namespace Vantrel {

using Row = Config::BattlePassRewardsConfig;

static const WindowClass kGoldenChest{"EventEaster/BattlePassSuperBoxGetReward", "ClaimRewardController"},
    kSurprise{"EventEaster/BattlePassBoxGetReward", "ClaimRewardController"};

void BindCancel(UIWindowController& window, std::string_view button, bool destroy) {
  window.BindWayOut(button, "sfx_ui_Common_Cancel", [&window, destroy] { window.CloseWithTween(window.GetItem("Root"), destroy); });
}

void BindCancelBeside(UIWindowController& window) {
  BindCancel(window, "");
  UIPointerListener::Get(window.GetItem("Root"))->onClick.Add([](auto&) {});  // a tap on it ends there
}

void CloseWithPass(UIWindowController& window) {
  Pass().CloseWithTables(&window);
  window.AddEvent(EventEnum::EventBattlePassStateUpdate, [&window](int) {
    if (Pass().state() != ActivityState::Actived) window.CloseWithTween(window.GetItem("Root"));
  });
}

void ShowBadge(const Ref<Node>& badge, int level, bool isReached) {
  constexpr int kLarge = 5;  // each fifth one looks different
  badge->Get<Image>()->picture = HotelUtils::GetCommonSprite(!isReached       ? "badge_level_off"
                                                             : level % kLarge ? "badge_level_on"
                                                                              : "badge_level_five");
  badge->Find<Label>("Text")->SetText(Cat(level));
}

bool IsOutfit(int item) { return item > 0 && HotelItemModel::Instance().GetItemTypeById(item) == eBoosterType::Fashion; }

static bool IsBundle(const Row& row, bool gold) { return gold && row.level == 0 && row.goldenReward.size() > 1; }

Picture PictureOf(const Row& row, bool gold) {
  const int id = BattlePassActivityModel::GetRewardId(row, gold);
  if (IsBundle(row, gold)) return HotelUtils::GetCommonSprite("icon_gift");
  if (id >= 0) return HotelItemModel::Instance().GetItemSprite(id);
  if (const auto* chest = Pass().GetChest(id); chest && !chest->rewards.empty() && IsOutfit(chest->rewards[0]))
    return HotelItemModel::Instance().GetItemSprite(chest->rewards[0]);
  return HotelUtils::GetCommonSprite(Pass().IsRandomChest(id) ? "icon_egg_mystery"
                                     : gold                   ? "icon_chest_gold"
                                                              : "icon_chest_closed");
}

std::string CountOf(const Row& row, bool gold) {
  const int id = BattlePassActivityModel::GetRewardId(row, gold);
  if (id < 0 || IsBundle(row, gold)) return "";
  return GetItemText(id, !gold ? row.freeRewardCount : row.goldenRewardCount.empty() ? 1 : row.goldenRewardCount[0]);
}

void ShowSum(const Ref<Node>& card, const Row& row, bool gold) {
  card->Find<Image>("Icon")->picture = PictureOf(row, gold);
  card->Find<Label>("Count")->SetText(CountOf(row, gold));
}

void ShowPassTip(const Row& row, bool gold, const Ref<Node>& at) {
  std::vector<TipBoxItemsController::TipBoxItemInfo> items;
  const int id = BattlePassActivityModel::GetRewardId(row, gold);
  std::string title = Localised("&key.UI_pass_level", row.level);
  if (id < 0) {
    const auto chest = Pass().GetRewardsPair(id);
    for (const auto& [item, amount] : chest) {
      if (item >= 0) {
        items.push_back({{}, item, amount.from});
        continue;
      }
      if (const auto* drawn = Pass().config().random.Find(&Config::BattlePassRandomConfig::id, -item))
        for (int each : drawn->rewards) items.push_back({{}, each, amount.from, amount.to});
    }
    if (items.size() > chest.size()) title = Localised("&key.UI_pass_tip_surprise", chest.size());
  } else if (IsBundle(row, gold)) {
    for (std::size_t i = 0; i < std::min(row.goldenReward.size(), row.goldenRewardCount.size()); ++i)
      items.push_back({{}, row.goldenReward[i], row.goldenRewardCount[i]});
  }
  if (items.empty()) return TipBoxController::ShowTip(Pass().GetConst(PassConst::TipGift), at, 0, 70);
  TipBoxItemsController::ShowTip(title, items, at, TipBoxItemsController::TipBoxItemDir::Down, 0, 70);
}

void OpenPassChest(const PassClaim& claim, const std::function<void()>& shown) {
  RewardBox box{.purple = claim.golden, .onClose = shown};
  for (const auto& [item, count] : claim.goods) box.ids.push_back(item), box.counts.push_back(count);
  const bool isLast = claim.golden && claim.level > Pass().maxLevel(), isSurprise = Pass().IsRandomChest(claim.chest);
  box.opens = "sfx_bp_boxreward";
  if (isLast) {
    box.title = Localised("&key.UI_map_finished");
    box.opens = "sfx_bp_chestreward";
    box.shows = "sfx_bp_rewardshow";
  }
  const char* window = isLast       ? "EventEaster/BattlePassSuperBoxGetReward"
                       : isSurprise ? "EventEaster/BattlePassBoxGetReward"
                                    : ClaimRewardController::kWindow.path;
  if (isLast || isSurprise) box.purple = true;
  if (auto chest = UIManager::Instance().OpenWindow<ClaimRewardController>(window, UIWindowType::PopupTip))
    chest->Show(std::move(box));
  else shown();
}

}  // namespace Vantrel
