// Lantern night: a live event with one gift per day. docs/a-new-feature.md explains this example.
#pragma once

#include "game/config/item_ids.h"
#include "game/live/common/activity.h"
#include "game/sdk/base/utils.h"
#include "game/sdk/storage/records/live_events.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class LanternNight : public ActivityEntityBaseModel<LanternNight> {
 public:
  LanternNight();
  bool HasReward() const override { return !Utils::IsToday(Record().LastGetRewardTime()); }
  bool TakeGift();  // returns false if the player already has today's gift
  static constexpr int kGift = ItemId::kDiamonds, kCount = 5;

 private:
  // This event uses the record class of the winter gifts, because it also has a field for the time of the last gift.
  StorageChristmasActivity& Record() const { return RecordIn(&StorageHotelActivity::ActivityChristmas); }
};

class LanternNightController : public UIWindowController {
  DESCRIBED(LanternNightController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"LanternNight/LanternNight"};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override { WorldCheckModel::Instance().ContinueCheck(); }  // so that the next due window can open
};

}  // namespace Vantrel
