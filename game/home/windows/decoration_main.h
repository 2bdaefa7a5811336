// The window over a room while the player furnishes it: bubbles over the places, and the furniture to choose from.
//
// Tap a bubble: its price. Again: it is paid, and three pieces of furniture are offered. One is tried out by a tap on it, and
// bought. Furniture that stands there is tapped itself, to change it.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/pointer.h"
#include "game/home/bubble_layout.h"
#include "game/home/windows/bubble.h"
#include "game/home/windows/item_group.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

class UIDecorationMainController : public UIWindowController {
  DESCRIBED(UIDecorationMainController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Home/UIDecorationMain", UIWindowType::Fixed};
  static Ref<UIDecorationMainController> I() { return UIManager::Instance().Find<UIDecorationMainController>(); }
  static DecoStatus CurrentStatus() { return I() ? I()->Status : DecoStatus::Unknown; }

  DecoStatus Status = DecoStatus::Unknown;
  bool InPreviewMode() const { return Status == DecoStatus::Preview; }
  Room* CurrentRoom() const;
  UIItemGroup& SelectPanel() { return *selectPanel_; }
  UIBubble* GetAShowingBubble() const;            // nullptr: there is none
  UIBubble* GetBubble(int nodeId) const;

  // Where what is paid flies from: the counter of stars, until an event has its own.
  Ref<Node> CurrencyTrans() const;
  void SetCurrencyTrans(Ref<Node> icon) { currencyTrans_ = std::move(icon); }
  void SetCurrencyType(int resourceId) { currencyType_ = resourceId; }

  void EnterPreviewMode();                        // all places, and how far they are
  void ExitPreviewMode();
  void DeployCleanState(bool show);               // nothing is furnished before the room is clean
  void OnDialogueEnter();
  void OnDialogueExit();
  void BackToMainUIState();
  void CloseSelectPanel();
  void ShowNewBubble(std::int64_t nodeId, bool animate);
  void DebugBuyAllItem();

  void OnSelectionEvent(UIItemGroup::Event event);

  void PrivateAwake() override;
  void AddEventListener() override;
  void Show();
  void OnCloseWindow(bool destroy) override;
  void Tick(float seconds) override;

  // Where the panel lies for a bubble there, in units from the screen's lower left corner: beside it, or in the middle.
  static Vec2 SelectUIPlace(Vec2 bubble);

 private:
  bool ShouldNotShowBubbles() const;
  void UpdateBubbles();
  void UpdateBubbleSatus(const TableRoom_Node& row);
  UIBubble& BubbleOf(const TableRoom_Node& row);
  void HideAllBubbles();
  void SimulateBubblePos();
  void OnBubbleClick(UIBubble& bubble, const TableRoom_Node& row);
  void ToBuyNodeProcedure(const TableRoom_Node& row);
  void AfterBuyNode(UIBubble& bubble, const TableRoom_Node& row);
  void ToDecorationSelectProcedure(Vec2 bubble, const TableRoom_Node& row, bool needFocus, bool onBuy);
  void ShowSelectPanel(const TableRoom_Node& row, Vec2 place, bool onBuy);
  void OnPointerUp(const PointerEvent& pointer);
  void OnHideBubbleStarBoard(const std::optional<int>& shownNode);
  void OnRoomCompleteShow();
  void ResetCurrentDecorState();

  Ref<Node> bubbleTemplate_, screenOrigin_, safeArea_, currencyTrans_;
  int currencyType_ = UserData::Star;
  OrderedMap<int, std::unique_ptr<UIBubble>> bubbles_;  // made when they are first needed
  BubbleFDG bubbleLayout_;
  bool needSimulateBubblePos_ = false;
  std::unique_ptr<UIItemGroup> selectPanel_;
  Ref<RoomNode> selectedNode_;                    // whose furniture is offered
  Vec2 screen_;                                   // its size when the bubbles were placed
};

}  // namespace Vantrel
