#include "game/framework/routine_manager.h"

#include "engine/scene/world.h"
#include "game/framework/game.h"

namespace Vantrel {

SUBSYSTEM(RoutineManager);

void RoutineManager::Init() {
  _behaviour = Node::Create("Framework.RoutineManager", World::Get().Kept())->Add<BehaviourRoutine>();
}
void RoutineManager::Release() {
  if (_behaviour) _behaviour->node->Destroy();
  _behaviour = nullptr;
}
RoutineHandle RoutineManager::StartRoutine(Routine<> routine) {
  return _behaviour ? _behaviour->StartRoutine(std::move(routine)) : RoutineHandle();
}
void RoutineManager::StopAllRoutines() {
  if (_behaviour) _behaviour->StopAllRoutines();
}

}  // namespace Vantrel
