// A place of a room: it shows one piece of furniture, the chosen one, the old one, or one that is being tried out.
#pragma once

#include "game/home/room_item.h"

namespace Vantrel {

class Room;
class UIBubble;

class RoomNode : public Component {
 public:
  using Status = RoomNodeStatus;
  static constexpr int LastAtalsReplace = 1;  // a node row's changeType: the new one covers the old one little by little

  // On a new node below the room's. Throws Missing when the artist's entry has no furniture.
  static Ref<RoomNode> Make(const Quennet7RoomNodeCfg& view, const TableRoom_Node& config, class Room& room);

  std::int64_t Id() const { return view_->id; }
  const TableRoom_Node& Config() const { return *config_; }
  class Room& Room() const { return *room_; }
  int RenderQueue() const;
  RoomNodeStatus NodeStatus() const;
  ItemData Price() const { return ItemData::Parse(config_->Unlock_Cost); }
  ItemData UnlockCost() const { return Price(); }
  int CurrentEarnedExp() const;
  void SetCurrentEarnedExp(int exp);
  std::int64_t ParentId = 0;                    // whose furniture decides where this one's bubble points

  // ---- furniture
  const std::vector<Ref<RoomItem>>& Items() const { return items_; }
  const std::vector<Ref<RoomItem>>& ItemListWithOutOld() const { return choices_; }  // by their sort order
  Ref<RoomItem> CurrentItem() const { return current_; }
  Ref<RoomItem> FocusTargetItem() const { return current_ ? current_ : items_[0]; }
  Ref<RoomItem> GetItem(std::string_view itemId) const;
  bool PreviewGreen() const;                    // all that costs something is bought
  bool HaveMagicWandItem() const;
  bool HaveItemCanDecorByWand() const;

  // ---- what it shows. "": the old one. confirm: the player has decided.
  void SetItem(const std::string& itemId, bool selectEffect, bool confirm, bool firstShowUp);
  void ShowOldItem();
  void UpdateItemOffset(bool confirm);
  std::string ChosenItemId() const;  // "": nothing, or furniture that only a newer game has
  void resetDefault();                          // back to the player's choice
  void ClearToOriginGraphic();                  // the old one for a while,
  void BackToNormalGraphic();                   // and back
  bool TouchTest(Vec2 screen) const { return current_ && current_->TouchTest(screen); }
  bool IsReady() const { return !current_ || current_->IsReady(); }
  Vec2 Offset() const;
  Vec2 ScreenPos() const { return RoomItemGraphic::ConvertOffsetToScreenPos(Offset()); }
  Vec2 WorldPos() const;                        // for the room's camera

  void RefreshNodeStatus();                     // after a purchase

 private:
  std::string OldItemId() const;
  const Quennet7RoomNodeCfg* view_ = nullptr;
  const TableRoom_Node* config_ = nullptr;
  class Room* room_ = nullptr;
  std::vector<Ref<RoomItem>> items_, choices_;
  Ref<RoomItem> current_, beforeShow_;
  std::vector<Picture> before_;                 // shown when the player began to try things out
};

}  // namespace Vantrel
