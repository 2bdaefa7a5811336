#include "game/live/recall/recall_schedule.h"

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/level/hud/result_window.h"
#include "game/live/recall/recall_model.h"
#include "game/ui/effects/effect_manager.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

COMPONENT(UIRecallTaskSchedule);

constexpr float kUnderPictures = 0.14f;  // of the bar, at each end
constexpr float kUntilTheyFly = 2, kTheyFly = 1.2f;  // seconds
constexpr int kMostObjects = 8;
constexpr float kObject = 0.35f;  // of its picture

static RecallModel& Model() { return RecallModel::Instance(); }

bool UIRecallTaskSchedule::TryCreate(const Ref<Node>& parent, int levelId, LevelWidgetPlace place) {
  const bool isWon = place == LevelWidgetPlace::Result;
  const TaskStatus status = Model().TaskGetStatus(-1, isWon ? 0 : levelId);  // 0: the one that has counted
  if (status != TaskStatus::Doing && status != TaskStatus::Reach) return false;
  Ref<Node> widget = MakeFromTemplate("UI/EventRecall/UIRecallTaskSchedule", parent);
  if (widget) widget->Add<UIRecallTaskSchedule>()->Init(isWon);
  return static_cast<bool>(widget);
}

void UIRecallTaskSchedule::Init(bool isLevelComplete) {
  node->Find<Image>("Root/Icon")->picture = Model().GetTaskTargetSprite();
  const int more = Model().TaskGetProgressDelta();
  const bool runs = isLevelComplete && more > 0;
  if (!runs) return Run(Model().TaskProgress(), Model().TaskProgress());
  ShowProgress(Model().TaskProgressViewed2());
  StartRoutine(ShowMore(Model().TaskProgressViewed2(), std::min(more, kMostObjects)));
  Model().SetTaskProgressViewed2();
}

void UIRecallTaskSchedule::ShowProgress(float share) {
  EventSchedule::ShowProgress(kUnderPictures + (1 - 2 * kUnderPictures) * std::min(share, 1.0f));
  node->Find<Label>("Root/DescGroup/Text")->SetText(Model().TaskGetProgressString(share));
}
void UIRecallTaskSchedule::ShowResult() { ShowFull(Model().TaskProgress() >= 1); }

Routine<> UIRecallTaskSchedule::ShowMore(float before, int count) {
  co_await Seconds(kUntilTheyFly);
  FlyObjects(count);
  co_await Seconds(kTheyFly);
  Run(before, Model().TaskProgress());
}

void UIRecallTaskSchedule::FlyObjects(int count) {
  const char* row = nullptr;  // of the result, that counts the same
  switch (Model().GetTaskTargetType()) {
    case TaskTarget::Money: row = "Money"; break;
    case TaskTarget::Like: row = "Likes"; break;
    case TaskTarget::Satisfaction: row = "Happy"; break;
    case TaskTarget::MatchRoom: row = "Room"; break;
    default: return;
  }
  Ref<HotelLevelResultController> result = UIManager::Instance().Find<HotelLevelResultController>();
  Ref<Node> from = result ? result->TryGetItem(Cat("LevelResult/ResultGroup/GuestsNeeds/", row, "/Icon")) : nullptr;
  if (!from) return;
  EffectManager::Instance().FlyObjects(LoadTemplate("UI/EventRecall/vfx_FlyTrail"),
                                       {.sprite = Model().GetTaskTargetSprite(),
                                        .srcPos = from->WorldPosition(),
                                        .destPos = node->Find("Root/Icon")->WorldPosition(),
                                        .time = kTheyFly,
                                        .scale = kObject},
                                       count);
}

}  // namespace Vantrel
