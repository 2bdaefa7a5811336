// Which of the game's four scenes the player is in, and the way from one to another.
//
//   SceneFsm::Instance->ChangeScene(SceneType::Loading, {SceneType::Hotel});
//
// Every change goes through Loading, whose first argument is the scene to reach. The scenes themselves belong to the start-up.
#pragma once

#include <array>
#include <memory>

#include "engine/scene/component.h"
#include "game/framework/state_machine.h"

namespace Vantrel {

ENUM(SceneType, Non, Loading, Login, Hotel, Home);

class SceneFsm : public Component {
 public:
  static inline Weak<SceneFsm> Instance;
  bool ClientInited = false;  // the first configuration load of this run is done
  bool ReportsLoading = true, ReportsLoadingStart = true;  // the statistics hear of a run's first loading only

  void SetState(SceneType type, std::unique_ptr<FsmState<SceneFsm>> state);
  void InitState();  // Loading, with Login as its aim
  // At the end of the second frame from now: the old scene is left and the new one entered, after that frame was drawn.
  void ChangeScene(SceneType type, Arguments objs);
  void UpdateCurrFSM(float deltaTime) { machine_.FsmUpdate(deltaTime); }
  SceneType GetCurrSceneType() const { return TypeOfState(machine_.GetCurrentState()); }
  SceneType GetPreSceneType() const { return TypeOfState(machine_.GetPreviousState()); }

  void OnCreate() override;

 private:
  Routine<> Change(SceneType type, Arguments objs);
  SceneType TypeOfState(const FsmState<SceneFsm>* state) const;
  FsmStateMachine<SceneFsm> machine_{*this};
  std::array<std::unique_ptr<FsmState<SceneFsm>>, 5> states_;  // by scene type
};

}  // namespace Vantrel
