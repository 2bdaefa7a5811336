// How many fragments of each kind the player has, and how many make an item. Nothing gives out fragments yet, so no way leads here.
//
//   UIManager::Instance().Open<UIFragmentCollectBubbleController>()->SetRootPosition(chest->WorldPosition());
#pragma once

#include <deque>

#include "game/home/widgets/progress.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

// An item that says what it is good for.
class UIBoostItem : public UIItemData {
 public:
  UIBoostItem(Ref<Node> node, const std::string& iconKey, const std::string& nameKey, const std::string& descKey);
  void SetDesc(const std::string& text);

 private:
  Ref<Label> desc_;
};

class UIFragmentCollectBubbleController : public UIWindowController {
  DESCRIBED(UIFragmentCollectBubbleController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Home/UIFragmentCollectBubble", UIWindowType::PopupTip};
  static constexpr int ids[] = {UserData::fragment_double_price, UserData::fragment_combo_twister, UserData::fragment_instant_cook,
                                UserData::fragment_ultra_cooker};  // as they stand in the bubble
  void SetRootPosition(const Vec3& point);  // in the world: what it points at
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  std::deque<UIBoostItem> items_;
  std::deque<UIProgress> progresses_;
};

}  // namespace Vantrel
