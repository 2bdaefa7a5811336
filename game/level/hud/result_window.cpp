#include "game/level/hud/result_window.h"

#include "engine/scene/component_class.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_tweens.h"
#include "game/ads/placement_monitor.h"
#include "game/ads/videos.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/event_names.h"
#include "game/framework/nodes/node_utils.h"
#include "game/framework/ui_effects.h"
#include "game/level/hotel.h"
#include "game/level/hud/game_ui.h"
#include "game/level/hud/goals.h"
#include "game/level/level_events.h"
#include "game/level/scene/level_window.h"
#include "game/level/session/hotel_visit.h"
#include "game/level/session/neighbours.h"
#include "game/player/hotel_coin_model.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/sdk/base/utils.h"
#include "game/session/client_mgr.h"
#include "game/ui/effects/effect_manager.h"
#include "game/ui/effects/ui_tween_number.h"
#include "game/world/hotel_map_model.h"
#include "game/world/hotel_utils.h"

namespace Vantrel {

COMPONENT(HotelLevelResultController);

constexpr float kFirstRow = 1, kNextRow = 0.4f, kFlySeconds = 1, kFlashSeconds = 0.8f;
constexpr float kRowHeight = 74, kGoalsHeight = 82.5f;

constexpr const char* kParts[] = {"LevelResult/ResultGroup", "LevelResult/ButtonGroup"};

void HotelLevelResultController::PrivateAwake() {
  total_ = GetItem<Label>("LevelResult/ResultGroup/CoinsGained/Count");
  purse_ = GetItem<Label>("LevelResult/Currency/Text");
  BindClick("LevelResult/ButtonGroup/ContinueButton", [this](auto&) { OnClickContinue(); });
  AdRewardedVideoPlacementMonitor::Bind(BindClick("LevelResult/ButtonGroup/DoubleButton", [this](auto&) { OnClickRV(); }),
                                        "LevelResult");
}

void HotelLevelResultController::Show(int levelNumber) {
  const HotelLevelCollection& level = *TheHotel().level;
  int mapId = ClientMgr::Instance().CurMapId();
  const Config::HotelWorldMapConfig& map = **Config::HotelConfigManager::Instance().MapConfigDic.Find(mapId);
  counting_.Stop();  // when it is shown again before it was closed
  rows_.clear();
  level_ = levelNumber;
  isChallenge_ = level.HotelLevelConfig->LevelType;
  money_ = 0;
  before_ = HotelCoinModel::Instance().CoinNumber() - HotelVisit::CalMoney();
  GetItem<Image>("LevelResult/Currency/Icon")->picture = HotelUtils::GetCurCoinSprite();
  ShowPurse(before_, false);

  Ref<Node> needs = GetItem("LevelResult/ResultGroup/GuestsNeeds"), goals = GetItem("LevelResult/ResultGroup/MinorGoals");
  AddRow(needs->Find("Money"), level.Money);
  needs->Find<Image>("Money/Icon")->picture = HotelUtils::GetCurCoinSprite();
  auto row = [&](const char* name, int count, int each) {  // nobody misses what wasn't earned, or isn't known yet
    Ref<Node> shown = needs->Find(name);
    shown->SetActive(count > 0);
    if (count > 0) AddRow(shown, count * each, count);
  };
  row("Likes", level.LikeCount, map.LikeMultiplier);
  row("Happy", level.SatisfactionCount, map.SmileMultiplier);
  row("Room", level.MatchRoomCount, map.RoomMultiplier);
  Goals::ShowRules(goals, level.FailConditions,
                   [&](eFaildConditionType rule, const Ref<Node>& shown) { AddRow(shown, map.*Goals::RuleOf(rule).keptPays); });
  for (const Ref<Node>& goal : goals->Children())
    SetVisible(goal->Find("Name"), level.FailConditions.size() == 1);  // has room for it
  goals->SetActive(!level.FailConditions.empty());
  const auto closed =
      std::count_if(needs->Children().begin(), needs->Children().end(), [](const Ref<Node>& row) { return !row->Active(); });
  Shrink(kRowHeight * static_cast<float>(closed) + (goals->Active() ? 0 : kGoalsHeight));
  if (isChallenge_) money_ *= 2;

  SetShown("LevelResult/ResultGroup/CoinsGained/x2", false);
  SetShown("LevelResult/ButtonGroup/DoubleButton", level.ExtraMoney == 1 && MayShowVideo(RewardedVideoPositionEnum::LevelResult));
  GetItem<Image>("LevelResult/ResultGroup/CoinsGained/CoinsIcon")->picture =
      isChallenge_ ? HotelUtils::GetCurLevelVectoryCoinDouble() : HotelUtils::GetCurLevelVectoryCoin();
  for (const char* part : kParts) TweenOpen(GetItem(part));
  counting_ = StartRoutine(Count());
  ShowLevelWidgets(node, ClientMgr::LastFightLevelId(), LevelWidgetPlace::Result);
  HoldLevel(true);
}

// By the rows that this level doesn't have. What lies below them hangs from the lower edge.
void HotelLevelResultController::Shrink(float height) {
  Ref<Node> frame = GetItem(kParts[0]), buttons = GetItem(kParts[1]);
  const float more = height - std::exchange(shrunk_, height);
  frame->size.y -= more;
  buttons->position.y += more / 2;
}

void HotelLevelResultController::AddRow(const Ref<Node>& row, int coins, int count) {
  if (Ref<Label> text = row->Find<Label>("Count")) text->SetText(count > 0 ? Cat("×", count) : "");
  if (Ref<Image> icon = row->Find<Image>("Coins/Icon")) icon->picture = HotelUtils::GetCurCoinSprite();
  Ref<Node> shown = row->Find("Coins");
  if (!shown) return;
  shown->Find<Label>("Count")->SetText(Cat("+", Utils::FormatNumber(coins)));
  shown->SetActive(false);
  rows_.push_back(shown);
  money_ += coins;
}

Routine<> HotelLevelResultController::Count() {
  rolls_ = AudioManager::PlaySound("sfx_Common_CoinRoll", true);
  float seconds = kFirstRow + kNextRow * static_cast<float>(rows_.size() + isChallenge_);
  UITweenNumber::Create(total_, money_, seconds, true, nullptr, 0);
  co_await Seconds(kFirstRow);
  for (const Ref<Node>& coins : rows_) {
    coins->SetActive(true);
    for (const char* part : {"Icon", "Count"}) {
      Ref<Node> pops = coins->Find(part);
      pops->scale = {0, 0, 1};
      ScaleTo(pops, 1, 0.2f)->SetEase(Ease::OutBack);
    }
    Ref<Node> glow = coins->Find("vfx_Coins_glow");
    glow->SetActive(true);
    FadeTo(glow->Get<Image>(), 0, kFlashSeconds);
    co_await Seconds(kNextRow);
  }
  if (isChallenge_) {
    SetShown("LevelResult/ResultGroup/CoinsGained/x2", true);
    co_await Seconds(kNextRow);
  }
  co_await Seconds(kNextRow);
  AudioManager::StopSoundById(std::exchange(rolls_, -1));
  FlyCoins(money_);
}

void HotelLevelResultController::ShowPurse(int coins, bool counts) { SetOrTweenNumber(purse_, coins, counts ? 0.5f : 0); }

void HotelLevelResultController::FlyCoins(int coins) {
  Ref<HotelLevelResultController> self = this;
  Ref<Node> purse = GetItem("LevelResult/Currency/Icon");
  flights_ = EffectManager::Instance().FlyCoins(
      HotelUtils::GetCurWorldCoinEff(), total_->node->WorldPosition(), purse->WorldPosition(), kFlySeconds,
      [self, coins] {
        if (self) self->ShowPurse(self->before_ += coins, true);
      },
      purse);
}

// Who is in a hurry sees the sum at once.
void HotelLevelResultController::ShowAll() {
  counting_.Stop();
  if (int rolls = std::exchange(rolls_, -1); rolls != -1) AudioManager::StopSoundById(rolls);
  for (const Ref<Node>& coins : rows_) coins->SetActive(true);
  if (Ref<UITweenNumber> counts = total_->node->Get<UITweenNumber>()) counts->Kill();
  total_->SetText(Utils::FormatNumber(money_));
}

void HotelLevelResultController::OnClickRV() {
  if (!MayShowVideo(RewardedVideoPositionEnum::LevelResult)) return;
  ShowAll();
  before_ = HotelCoinModel::Instance().CoinNumber();
  ShowPurse(before_, false);
  AudioManager::StopAllSound();
  Ref<HotelLevelResultController> self = this;
  ShowVideo(RewardedVideoPositionEnum::LevelResult, [self, more = money_](bool success) {
    if (!success) return;
    HotelCoinModel::Instance().AddCoin(more, {ItemChangeReason::Ads, "LevelResult", "5"});
    if (!self) return;
    self->SetShown("LevelResult/ButtonGroup/DoubleButton", false);
    self->money_ += more;
    UITweenNumber::Create(self->total_, self->money_);
    self->FlyCoins(more);
  });
}

void HotelLevelResultController::OnClickContinue() {
  Send(EventEnum::HOTEL_LEVEL_PASS_CONTINUE);
  SetTakesTaps(GetItem("LevelResult"), false);
  TweenClose(GetItem(kParts[1]));
  CloseWithTween(GetItem(kParts[0]));
}

// Behind it the level stands still, and its panel would only distract.
void HotelLevelResultController::HoldLevel(bool hold) {
  if (std::exchange(holds_, hold) == hold || !TheHotel().level) return;
  hold ? TheHotel().level->Pause(this) : TheHotel().level->Resume(this);
  if (TheHotel().hud) TheHotel().hud->node->SetActive(!hold);
}

void HotelLevelResultController::OnDestroy() {
  HoldLevel(false);
  UIWindowController::OnDestroy();
}

void HotelLevelResultController::OnCloseWindow(bool destroy) {
  counting_.Stop();
  if (int rolls = std::exchange(rolls_, -1); rolls != -1) AudioManager::StopSoundById(rolls);
  for (const Ref<EffectFly>& flight : std::exchange(flights_, {}))
    if (flight) flight->StopAndDestroy();
  HoldLevel(false);
  UIWindowController::OnCloseWindow(destroy);

  HotelMapModel& maps = HotelMapModel::Instance();
  int mapId = ClientMgr::Instance().CurMapId();
  auto map = Config::HotelConfigManager::Instance().MapConfigDic.Find(mapId);
  if (map && (*map)->LevelCount == level_) {
    maps.MarkPassAllNomalLevel = true;
    if ((*map)->OpenMap && !maps.IsPlayTicket(mapId)) maps.MarkShowTicket = true;
  }
  HotelVisit::QuitLevel();
  Send(EventEnum::CHANGE_GOLD, ClientMgr::Instance().CurWorldId(), HotelCoinModel::Instance().CoinNumber(), 0);
}

}  // namespace Vantrel
