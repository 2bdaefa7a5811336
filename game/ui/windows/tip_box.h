// Small boxes that tell what something is. They point at it, stay on the screen, and close with the next press beside them,
// which still does what it would have done.
//
//   TipBoxController::ShowTip("&key.UI_node_locked_content", button, 0, 40);
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/picture.h"
#include "engine/ui/pointer.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class TipBox : public UIWindowController, public RayFilter {
  DESCRIBED(TipBox, UIWindowController);

 public:
  void PrivateAwake() override;
  bool IsHit(Vec2 screen) override;
  bool PressWayOut() override;  // the back key closes the tip; what lies below it waits for the next press

 protected:
  TipBox(const char* tip, const char* box) : tipPath_(tip), boxPath_(box) {}
  // The tip grows out of a point of the node. Its box slides sideways as far as it must, and both up or down.
  void PointAt(const Ref<Node>& at, float offsetX, float offsetY, bool staysOnScreen);
  Ref<Node> tip_, box_;
  Vec2 boxPlace_;  // beside the point, before it slides

 private:
  Routine<> CloseAtFrameEnd();
  const char *tipPath_, *boxPath_;
  bool closes_ = false;
};

// A text. Offsets are in the node's own units.
class TipBoxController : public TipBox {
  DESCRIBED(TipBoxController, TipBox);

 public:
  TipBoxController() : TipBox("Input", "Input/Image") {}
  static void ShowTip(const std::string& msg, const Ref<Node>& at, float offsetX = 0, float offsetY = 0,
                      float width = 0);  // 0: its own
  static void ShowTipRight(const std::string& msg, const Ref<Node>& at, float offsetX = 0, float offsetY = 0);  // points right
  static void ShowTopTip(const std::string& msg, const Ref<Node>& at, float offsetX = 0, float offsetY = 0);  // even off the screen
};

// What a chest holds: a title, and things with their numbers.
class TipBoxItemsController : public TipBox {
  DESCRIBED(TipBoxItemsController, TipBox);

 public:
  enum class TipBoxItemDir { Up, Down, Left, Right };  // where it points
  struct TipBoxItemInfo {
    Picture ItemSprite;  // empty: the item's own
    int ItemId = 0, ItemCount = 0, MostItems = 0;  // as many, or from so many to so many
  };
  static constexpr WindowPath kWindow{"HotelUI/TipBoxItems", UIWindowType::PopupTip};
  TipBoxItemsController() : TipBox("Root", "Root/Image") {}
  static void ShowTip(const std::string& title, const std::vector<TipBoxItemInfo>& items, const Ref<Node>& at, TipBoxItemDir dir,
                      float offsetX = 0, float offsetY = 0);

 private:
  void Fill(const std::string& title, const std::vector<TipBoxItemInfo>& items, TipBoxItemDir dir);
};

}  // namespace Vantrel
