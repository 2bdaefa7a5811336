// The host of routines that go on across scene changes.
#pragma once

#include "game/framework/manager.h"
#include "game/framework/subsystem.h"

namespace Vantrel {

class BehaviourRoutine : public Component {};  // hosts them, and does nothing itself

class RoutineManager : public GlobalSystem<RoutineManager>, public IInitable {
 public:
  void Init() override;
  void Release() override;
  RoutineHandle StartRoutine(Routine<> routine);  // a handle that never runs, when the host isn't there
  void StopRoutine(RoutineHandle handle) { handle.Stop(); }
  void StopAllRoutines();

 private:
  Ref<BehaviourRoutine> host_;
};

}  // namespace Vantrel
