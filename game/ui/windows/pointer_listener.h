// Ways to hear of the player's finger, beyond BindClick.
#pragma once

#include <functional>

#include "engine/base/signal.h"
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"

namespace Vantrel {
using namespace engine;

bool PressBegins();  // a finger comes down in this frame

// All that happens to a node which can be tapped: UIPointerListener::Get(card)->onLongTap.Add(...). What nobody listens to is
// left to the nodes above, such as a list that wants to be dragged. A drag or a long tap is no click.
class UIPointerListener : public Component, public PointerTarget {
 public:
  using VoidDelegate = Signal<const Ref<Node>&>;
  using PointerDelegate = Signal<const Ref<Node>&, const PointerEvent&>;
  static Ref<UIPointerListener> Get(const Ref<Node>& node) { return node->GetOrAdd<UIPointerListener>(); }

  VoidDelegate onClick, onSelect, onUpdateSelect, onSubmit;
  PointerDelegate onDown, onUp, onEnter, onExit, onDrag, onDragBegin, onDragEnd, onScroll, onLongTap;
  float LongTapTime = 0.5f;  // 0: never

  unsigned Handles() const override;
  void OnPointer(PointerEvent& event) override;

 private:
  Routine<> CountDown(PointerEvent event);
  RoutineHandle countDown_;
  bool isDown_ = false, isLongTap_ = false;
};

// Sends the named events of presses that no window took (EventEnum::UIClickEvent ...); it belongs to the root of all windows.
class UIEventDispatcher : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPress(PointerEvent& event);
};

// Guards a small panel that floats over the windows: presses on it go no further, and one beside it closes it, though it still
// does what it would have done.
//
//   UIBlockTarget::Create(tip, [](const Ref<Node>& closed) { closed->SetActive(false); });
class UIBlockTarget : public Component, public RayFilter {
 public:
  using DestroyCall = std::function<void(const Ref<Node>& target)>;
  using HitCall = std::function<bool(const Ref<Node>& hit)>;

  // `onRayCast`: false lets a press on the panel through to what was hit, such as its own button. `onBlockClick`: true closes it
  // by a press on the panel. It ends without a word when the panel is destroyed.
  static Ref<UIBlockTarget> Create(const Ref<Node>& target, DestroyCall onDestroy, HitCall onRayCast = nullptr,
                                   HitCall onBlockClick = nullptr);

  bool IsHit(Vec2 screen) override;
  void OnFrame(float) override;

 private:
  Routine<> CloseAtFrameEnd(bool asks, Ref<Node> hit);
  Ref<Node> target;
  DestroyCall onDestroy_;
  HitCall onRayCast_, onBlockClick_;
  bool isAsking_ = false;  // it asks what lies under itself
};

}  // namespace Vantrel
