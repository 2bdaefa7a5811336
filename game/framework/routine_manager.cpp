#include "game/framework/routine_manager.h"

#include "game/framework/game.h"

namespace Vantrel {

SUBSYSTEM(RoutineManager);

Routine<> BehaviourRoutine::DelayWork(float seconds, std::function<void()> action) {
  if (!action) co_return;
  co_await Seconds(seconds);
  action();
}
Routine<> BehaviourRoutine::EndOfFrameWork(std::function<void()> action) {
  if (!action) co_return;
  co_await FrameEnd();
  action();
}
Routine<> BehaviourRoutine::DelayFrameWork(int frames, std::function<void()> action) {
  if (!action) co_return;
  for (; frames > 0; --frames) co_await NextFrame();
  action();
}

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
