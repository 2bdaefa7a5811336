#include "game/live/recall/recall_task.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/config/events/event_configs.h"
#include "game/framework/ui_effects.h"
#include "game/level/hud/objective_window.h"
#include "game/live/recall/recall_bundle.h"
#include "game/live/recall/recall_model.h"
#include "game/live/recall/recall_presents.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/session/client_mgr.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/tip_box.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_utils.h"
#include "game/world/world_check_model.h"

namespace Vantrel {

COMPONENT(UIRecallTask);

constexpr float kPopsOpen = 0.25f, kBarRuns = 1.5f, kBarRests = 0.8f, kShakes = 1.66f, kOpens = 0.5f;  // seconds
constexpr float kFaded = 0.5f, kFadedText = 0.6f, kLarge = 1.17f;
constexpr char kBar[] = "Root/ProgressGroup/Slider", kBundle[] = "Root/BottomGroup/UIRecallBundleButton",
               kDays[] = "Root/ShowGroup/Scroll View";

static RecallModel& Model() { return RecallModel::Instance(); }
static int DayCount() { return static_cast<int>(Config::RecallConfigManager::Instance().RecallTaskList.size()); }

void UIRecallTask::PrivateAwake() {
  auto once = [this](const char* sound, auto press) {  // until it has shown what is new, it takes no taps
    return [=, this](const Ref<Node>&) {
      if (!std::exchange(canClick_, false)) return;
      AudioManager::PlaySound(sound);
      press();
    };
  };
  BindWayOut("Root/BGGroup/CloseButton", once("sfx_ui_Common_Cancel", [this] { CloseWithTween(GetItem("Root")); }), false);
  BindClick("Root/BottomGroup/ConfirmButton",
            once("sfx_ui_Common_ClickButton",
                 [this] {
                   LeadOn();
                   if (!ClientMgr::Instance().IsInTheGame) UIManager::Instance().Open<HotelLevelObjectiveController>();
                 }),
            nullptr, false);
  BindClick(kBundle,
            once("sfx_ui_Common_ClickButton",
                 [this] {
                   LeadOn();
                   UIManager::Instance().Open<UIRecallBundle>();
                 }),
            nullptr, false);
  const Ref<Node> list = GetItem(Cat(kDays, "/Viewport/Content"));
  for (int day = 0; list && day < DayCount(); ++day)
    if (Ref<Node> cell = MakeFromTemplate("UI/EventRecall/UIRecallTaskItem", list))
      BindClick(cell, [this, day](auto&) { ShowTip(day); });
}

void UIRecallTask::AddEventListener() {
  AddEvent(EventEnum::HOTEL_PurchaseSuccess_Recall, [this](auto&) { SetShown(kBundle, Model().BundleCanBuy()); });
}

void UIRecallTask::OnOpenWindow(const Arguments&) {
  TweenOpen(GetItem("Root"));
  Refresh();
  StartRoutine(ShowNews());
}

void UIRecallTask::OnCloseWindow(bool) {
  if (!leadsOn_) WorldCheckModel::Instance().ContinueCheck();
}
void UIRecallTask::LeadOn() {
  leadsOn_ = true;
  CloseWindowWithinUIMgr(true);
}

// ---- what it shows

void UIRecallTask::Refresh() {
  SetShown("Root/ProgressGroup", Model().TaskGetStatus() != TaskStatus::None);
  ShowProgress(Model().TaskProgressViewed());
  if (Ref<Image> icon = GetItem<Image>("Root/ProgressGroup/Slider/BGImage")) icon->picture = Model().GetTaskTargetSprite();
  SetText("Root/DescribeText", Model().GetTaskTargetString());
  SetShown(kBundle, Model().BundleCanBuy());
  for (int day = 0; day < DayCount(); ++day) ShowDay(day);
  Tick(0);
}

void UIRecallTask::ShowProgress(float share) {
  if (Ref<Slider> bar = GetItem<Slider>(kBar)) bar->Set(share);
  SetText("Root/ProgressGroup/TextProgress", Model().TaskGetProgressString(share));
}

Ref<Node> UIRecallTask::DayCell(int day) const {
  const Ref<Node> list = GetItem(Cat(kDays, "/Viewport/Content"));
  const auto at = static_cast<std::size_t>(day);
  return list && day >= 0 && at < list->Children().size() ? list->Children()[at] : nullptr;
}

void UIRecallTask::ShowDay(int day) {
  const Ref<Node> cell = DayCell(day);
  if (!cell) return;
  const TaskStatus status = Model().TaskGetStatus(day);
  const int today = Model().GetDay();
  const bool isPast = day < today || status == TaskStatus::Done, isToday = day == today && !isPast, isLast = day == DayCount() - 1;
  auto show = [&](const char* part, bool shown) { cell->Find(part)->SetActive(shown); };
  show("ConnectDecorate1", !isLast && day < today);
  show("ConnectDecorate2", !isLast && day >= today);
  show("Reward/vfx_BG_clip", isToday);
  show("TimerGroup/TimerBG", isToday);
  show("Done", status == TaskStatus::Done);
  show("Missed", status == TaskStatus::Miss);
  cell->Find<Image>("Card")->picture = HotelUtils::GetCommonSprite(isPast    ? "card_well"
                                                                   : isToday ? "card_honey"
                                                                   : isLast  ? "card_lilac"
                                                                             : "card_white");
  cell->Find("Reward/RewardBox")->scale = Vec3{1, 1, 1} * (isToday || isLast ? kLarge : 1);
  cell->Find<CanvasGroup>("Reward/RewardBox")->alpha = isPast ? kFaded : 1;
  const Ref<Label> text = cell->Find<Label>("TimerGroup/TimerText");
  text->style = isToday ? "timer" : "heading";
  text->alpha = isPast ? kFadedText : 1;
  text->SetText(Model().GetTaskLeftTimeString(day));
  if (status == TaskStatus::Done) cell->Find<Animator>("Reward/RewardBox")->Play("UIRecallLoginBundle_open_normal");
}

void UIRecallTask::Tick(float) {
  SetText("Root/TimerGroup/TimerText", Model().GetEventLeftTimeString());
  SetText(Cat(kBundle, "/Countdown/CountdownLabel"), Model().GetEventLeftTimeString());
  const Ref<Node> today = canClick_ ? DayCell(Model().GetDay()) : nullptr;  // until its chest is open, its time stands still
  if (today) today->Find<Label>("TimerGroup/TimerText")->SetText(Model().GetTaskLeftTimeString(Model().GetDay()));
}

void UIRecallTask::ShowTip(int day) {
  AudioManager::PlaySound("sfx_ui_Common_ClickButton");
  const TaskStatus status = Model().TaskGetStatus(day);
  if (status == TaskStatus::Miss) return TipBoxController::ShowTip("&key.UI_event_recall_task_bonus_tips", DayCell(day), 0, 10);
  if (status == TaskStatus::None || status == TaskStatus::Done) return;
  const Config::RecallTask& row = *Model().GetConfigTask(day);
  ShowPresentsTip(Localised("&key.UI_event_recall_task_bonus", day + 1), row.ItemId, row.ItemCount, DayCell(day));
}

// ---- what is new

Routine<> UIRecallTask::ShowNews() {
  const float before = Model().TaskProgressViewed(), now = Model().TaskProgress();
  const bool isReached = Model().TaskGetStatus(-1, 0) == TaskStatus::Reach;
  Model().SetTaskProgressViewed();
  const int today = Model().GetDay();
  const Config::RecallTask* row = Model().GetConfigTask();
  if (isReached) Model().TaskGetReward();
  co_await Seconds(kPopsOpen);
  if (before < now) {
    AudioManager::PlaySound("sfx_boost_hourglass");
    for (const double begin = Time().time; Time().time < begin + kBarRuns; co_await NextFrame())
      ShowProgress(before + (now - before) * static_cast<float>(Time().time - begin) / kBarRuns);
    ShowProgress(now);
    co_await Seconds(kBarRests);
  }
  if (isReached) {
    const Ref<Node> cell = DayCell(today);
    const Ref<Animator> chest = cell ? cell->Find<Animator>("Reward/RewardBox") : nullptr;
    if (chest) chest->Play("UIRecallLoginBundle_shake");
    AudioManager::PlaySound("sfx_recall_boxshake_big");
    co_await Seconds(kShakes);
    if (chest) chest->Play("UIRecallLoginBundle_open");
    co_await Seconds(kOpens);
    FlyPresents(cell, row->ItemId, row->ItemCount);
    TweenClose(GetItem("Root"), [this] { SetShown("Root", false); });
    co_await Seconds(kPresentsFly);
    SetShown("Root", true);
    TweenOpen(GetItem("Root"));
  }
  Refresh();
  canClick_ = true;
}

}  // namespace Vantrel
