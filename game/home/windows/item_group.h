// The panel with the furniture for one place: a tap tries a piece out, the button buys it or puts it there.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "game/framework/nodes/node_utils.h"
#include "game/framework/nodes/ui_node_wrapper.h"
#include "game/home/room_node.h"

namespace engine {
class Animator;
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

namespace Vantrel {

class UIDecorationMainController;

// What the window is busy with. Bubbles take taps only while it waits or gives an overview.
ENUM(DecoStatus, Unknown, NeedClean, Waiting, Decorating, ItemAniPlaying, Preview, EffectFlying, OnDialogue);

class UISelectableItem : public UINodeWrapper {
 public:
  UISelectableItem(Ref<Node> cell, std::function<void()> onClick);
  void SetSelected(bool selected);
  void ShowBadge(bool ads, bool wand, bool wandAfford, int wandCost);
  void SetIcon(Picture icon);
  void SetPrice(int price);
  void SetReputationExpUI(int amount);             // what it is worth more than the best one that the player has
  void ShowGuide(bool shown) { SetVisible(GetItem("GuidePoint/ArrowImage"), shown); }
  Ref<Node> TutorialObj() const { return GetItem("GuidePoint/ArrowImage"); }

 private:
  bool isSpecial_ = false;                         // for a video or a wand
};

// On the panel: the clip that closes it calls this at its end.
class SelectUIAniCtrl : public Component {
  DESCRIBED(SelectUIAniCtrl, Component);
  METHOD(OnCloseAniEnd);

 public:
  void OnCloseAniEnd();
};

class UIItemGroup : public UINodeWrapper {
 public:
  enum class Event { SelectionConfirm, SelectionCancel, SelectionOverNoBubble, ShowBubbles, CloseSelectPanel };
  UIItemGroup(Ref<Node> panel, UIDecorationMainController& deco, std::function<void(Event)> onEvent);

  void SetData(const TableRoom_Node& node);
  void Show(std::function<void()> shown = nullptr);
  void Hide(std::function<void()> hidden = nullptr);
  void SelectItem(const std::string& itemId, bool change, bool onBuy);
  void StopTimer();
  void OnSelectionConfirmClick();
  void OnSelectionCancelClick();
  void OnWatchAdsClick();
  void CancelItemSelection();
  void UpdateConfirmButton();
  void pendingFinish() { UpdateConfirmButton(); }
  void DebugBuyItem(const Ref<RoomItem>& item);     // without paying

  int GetHighestEarnedExp() const;
  int CurrentNodeId() const { return config_ ? config_->id : -1; }
  Ref<Node> ConfirmSelectBtn() const { return GetItem("SelectFurnituresGroup/ButtonGroup/ConfirmSelectButton"); }
  bool ShowGuide = false;                           // arrows on the cells when it is filled next

 private:
  Room& CurrentRoom() const;
  void FillCell(std::size_t i);
  void OnCellClick(const std::string& itemId);
  void BuyItem(const Ref<RoomItem>& item);
  void ChangeTo(const Ref<RoomItem>& item);
  void EndPurchase(bool isFirst);
  void TellChange(const Ref<RoomItem>& item, int reason) const;
  void WatchPending();

  UIDecorationMainController& deco_;
  std::function<void(Event)> onEvent_;
  const TableRoom_Node* config_ = nullptr;
  Ref<RoomNode> place_;
  std::vector<Ref<RoomItem>> items_;
  std::vector<UISelectableItem> cells_;
  Ref<RoomItem> selected_;
  Ref<Animator> animator_;
  Ref<CanvasGroup> alpha_;
  bool canClickConfirm_ = true, hasPendingItem_ = false;
  Ref<Tween> moving_, timer_;                       // it appears or vanishes; something is on its way
};

}  // namespace Vantrel
