// The day's likes of rose week, beside the windows of a level.
#pragma once

#include "game/level/session/neighbours.h"
#include "game/live/common/event_schedule.h"

namespace Vantrel {

struct ValentineLikes {
  int before, now;  // before is what the player has seen last
  int target;
};

class ValentineScheduleController : public EventSchedule {
  DESCRIBED(ValentineScheduleController, EventSchedule);

 public:
  static bool Create(const Ref<Node>& slot, const ValentineLikes& likes, LevelWidgetPlace place);

 private:
  void Init(const ValentineLikes& likes, bool isLevelComplete);
  void ShowProgress(float share) override;
  void ShowResult() override;
  Routine<> FlyLikes(int count);
  ValentineLikes likes_{};
};

}  // namespace Vantrel
