// What floats over a guest: the thing it wants, how long it will still wait, and what it thought of the last service. Made of
// content/ui/HotelUI/NeedsIndicator.layout, and used again for others.
#pragma once

#include "engine/animation/animator.h"
#include "engine/scene/node.h"
#include "engine/ui/image.h"

namespace Vantrel {
using namespace engine;

enum class GuestMark { Happy, Love, LevelRush, EasterEgg };                        // small ones, beside the need
enum class GuestPop { Like, Smile, ThankYou, LevelRush, EasterEgg, Luck, GreatLuck, BadLuck };  // rise and go

class NeedsIndicator : public Component {
  DESCRIBED(NeedsIndicator, Component);

 public:
  void Follow(const Ref<Node>& guest);
  void SetLowered(bool lowered) { lowered_ = lowered; }  // in a hot spring

  void ShowNeed(const Picture& thing, bool isGoldOrder);
  void SetPatience(int step);         // 3 green, 2 yellow, 1 red
  void SetTime(float share);          // of the step, that has passed
  void UseMini(bool mini);            // it stands behind others
  void ShowAnger();                   // too late
  void HideNeed();
  void HideAll();
  const Picture& Thing() const { return thing_; }
  bool IsShown() const { return shown_; }
  bool IsLarge() const { return shown_ && !mini_; }
  Box Around() const { return big_->Rectangle(); }  // the large one, in the space of its node, also while it pops up

  void Mark(GuestMark mark, bool shown, const Picture& picture = {});
  void ShowHot(float share);          // heat that is left; 0: none
  void ShowRequest(const Picture& show);  // for a moment
  void Pop(GuestPop pop, const Picture& picture = {}, float place = 0);  // so many widths to the right

  void OnCreate() override;
  void OnLateFrame() override;

 private:
  Ref<Node> Part(std::string_view path) const;
  void Show(const char* path, bool shown) const;
  Ref<Node> guest_;
  Ref<Node> big_, small_;
  Ref<Image> icon_, face_, ring_, smallFace_;
  Picture thing_;
  int step_ = 0;
  bool mini_ = false, shown_ = false, lowered_ = false;
};

}  // namespace Vantrel
