// A thing that the player drags over the screen, to drop it on another. It goes back to its place afterwards.
// No window has one yet.
#pragma once

#include "engine/base/describe.h"
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"

namespace Vantrel {
using namespace engine;

class BehaviourDrag : public Component, public PointerTarget {
  DESCRIBED(BehaviourDrag, Component);
  FIELD(Ref<Node>, target);  // where it is to be dropped

 public:
  Signal<bool> onDragEnd;          // whether it was dropped there
  Signal<bool> onEnterExitTarget;  // while it is dragged

  void OnDisable() override { GoBack(); }
  void ForgetListeners() override { onDragEnd.Clear(), onEnterExitTarget.Clear(); }
  unsigned Handles() const override { return PointerDragBegin | PointerDrag | PointerDragEnd; }
  void OnPointer(PointerEvent& event) override;

 private:
  void GoBack();
  bool IsInTarget() const;
  bool dragged_ = false, inTarget_ = false;
  int finger_ = 0;  // that drags it; others don't count
  Vec3 home_;
};

}  // namespace Vantrel
