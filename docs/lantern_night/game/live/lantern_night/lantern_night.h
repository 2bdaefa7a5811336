// Lantern night: a gift for each day on which the player comes.
#pragma once

#include "game/live/common/activity.h"
#include "game/sdk/base/utils.h"
#include "game/sdk/storage/records/live_events.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class LanternNight : public ActivityEntityBaseModel<LanternNight> {
 public:
  LanternNight();
  bool HasReward() const override { return !Utils::IsToday(Record().LastGetRewardTime()); }
  bool TakeGift();  // false: today's is taken
  static constexpr int kGift = 101, kCount = 5;  // diamonds

 private:
  StorageChristmasActivity& Record() const { return RecordIn(&StorageHotelActivity::ActivityChristmas); }
};

class LanternNightController : public UIWindowController {
  DESCRIBED(LanternNightController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"LanternNight/LanternNight"};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override { WorldCheckModel::Instance().ContinueCheck(); }  // the next due window waits for that
};

}  // namespace Vantrel
