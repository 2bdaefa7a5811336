// A chest opens, and what was in it flies to its counters with the next tap. Who grants the reward has added it before.
//
//   UIManager::Instance().Open<ClaimRewardController>(RewardBox{.ids = {601, 102}, .counts = {3, 500}});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/config/booster_type.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

struct RewardBox {
  std::vector<int> ids, counts;  // of items; one that comes twice shows once with the sum
  bool purple = false;           // else blue
  std::string title;             // over it; "": none
  std::string opens = "sfx_ui_Common_Open_Box", shows;  // sounds: of the box, and of what comes out
  std::function<void()> onTake;  // with the tap, for who grants them only then
  std::function<void()> onClose;
  Vec2 coinTarget, diamondTarget, energyTarget, itemTarget;  // in the world; (0, 0): the counters of the main screen
};

class ClaimRewardController : public UIWindowController {
  DESCRIBED(ClaimRewardController, UIWindowController);
  METHOD(OnChestLands);
  METHOD(OnBoxOpen);

 public:
  static constexpr WindowPath kWindow{"HotelUI/ClaimReward", UIWindowType::PopupTip};
  void Show(RewardBox box);  // what another box holds that nobody has taken yet comes out of this one
  Ref<Node> GetRectByItemID(int itemId) const;  // its cell, once the chest is open
  bool CanClose() const { return canClose_; }   // it is
  void OnClickAnywhere();
  void PrivateAwake() override;
  void OnCloseWindow(bool) override;
  void OnChestLands();  // these two are told by the clip
  void OnBoxOpen();

 private:
  Vec2 TargetOf(eBoosterType kind) const;
  RewardBox box_;
  OrderedMap<int, int> rewards_;                       // counts by item
  std::vector<std::pair<int, Ref<Node>>> cells_;       // by item
  bool canClose_ = false, isTaken_ = false;
};

}  // namespace Vantrel
