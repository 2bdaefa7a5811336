// Two small state machines: one that changes after a delay, behind a transition screen when asked (the game's own), and one that
// changes at once and hands arguments to the next state (the scenes').
#pragma once

#include <functional>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/tween.h"
#include "game/framework/arguments.h"
#include "game/framework/neighbours.h"

namespace Vantrel {
using namespace engine;

template <class T>
class FSMState {
 public:
  virtual ~FSMState() = default;
  virtual void Enter(T& entity) = 0;
  virtual void Update(T& entity, float deltaTime) = 0;
  virtual void Exit(T& entity) = 0;
};

template <class T>
class FSM {
 public:
  explicit FSM(T& entity) : _entity(entity) {}
  ~FSM() {
    for (const Ref<Tween>& change : changes_) change->Kill();
  }
  FSMState<T>* CurrentState = nullptr;  // written directly, no state is entered or left

  void Update(float deltaTime) {
    if (CurrentState) CurrentState->Update(_entity, deltaTime);
  }
  void ChangeState(FSMState<T>* newState, bool changeWithAnim, std::function<void()> onChangeSuccess) {
    if (!newState) return LogError("FSM.ChangeState, new state is null!");
    if (newState == CurrentState) return LogError("the same as current state!");
    if (changeWithAnim) TheNeighbours().showTransition();
    std::erase_if(changes_, [](const Ref<Tween>& change) { return !change; });
    changes_.push_back(Sequence(nullptr)
                           ->SetUnscaled(false)
                           ->AppendPause(changeWithAnim ? 2.5f : 0.1f)
                           ->Append([this, newState] {
                             if (CurrentState) CurrentState->Exit(_entity);
                             CurrentState = newState;
                             CurrentState->Enter(_entity);
                           })
                           ->AppendPause(changeWithAnim ? 0.5f : 0.1f)
                           ->Append([done = std::move(onChangeSuccess)] {
                             if (done) done();
                           }));
  }

 private:
  T& _entity;
  std::vector<Ref<Tween>> changes_;  // that are still to come
};

template <class T>
class FsmState {
 public:
  virtual ~FsmState() = default;
  virtual void Enter(const Arguments&) {}
  virtual void Update(float) {}
  virtual void Exit() {}
  T* mTarget = nullptr;  // the machine's owner, from Enter on
};

template <class T>
class FsmStateMachine {
 public:
  explicit FsmStateMachine(T& owner) : mOwner(owner) {}
  void InitCurrentState(FsmState<T>* state, const Arguments& objs) {
    if (!state) return LogError("can't set null state");
    EnterState(state, objs);
  }
  void FsmUpdate(float deltaTime) {
    if (mCurrentState) mCurrentState->Update(deltaTime);
  }
  void ChangeState(FsmState<T>* newState, const Arguments& objs) {
    if (!newState) return LogError("can't use null state");
    if (mIsChangingState) return LogError("state is changing. ignore other changes");
    struct Changing {  // ends with the call, also when a state throws
      bool& flag;
      ~Changing() { flag = false; }
    } changing{mIsChangingState};
    mIsChangingState = true;
    LogInfo("state starts to change");
    if (mCurrentState) mCurrentState->Exit();
    mPreviouState = mCurrentState;
    EnterState(newState, objs);
    LogInfo("state finished changing");
  }
  void ReverToPreviousState() { ChangeState(mPreviouState, {}); }
  FsmState<T>* GetCurrentState() const { return mCurrentState; }
  FsmState<T>* GetPreviousState() const { return mPreviouState; }

 private:
  void EnterState(FsmState<T>* state, const Arguments& objs) {
    mCurrentState = state;
    state->mTarget = &mOwner;
    state->Enter(objs);
  }
  T& mOwner;
  FsmState<T>*mCurrentState = nullptr, *mPreviouState = nullptr;
  bool mIsChangingState = false;
};

}  // namespace Vantrel
