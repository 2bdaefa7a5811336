#include "game/framework/state_machine.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/scene/world.h"

namespace Vantrel {
namespace {

std::string g_changes;  // "+a" when state a is entered, "-a" when it is left

// ---- FsmStateMachine, for the scenes

struct SceneState : FsmState<int> {
  explicit SceneState(char name) : name(name) {}
  void Enter(const Arguments&) override {
    g_changes += Cat("+", name);
    if (onEnter) onEnter();
  }
  void Exit() override { g_changes += Cat("-", name); }
  char name;
  std::function<void()> onEnter;
};

class SceneMachineTest : public testing::Test {
 protected:
  void SetUp() override {
    g_changes.clear();
    machine.InitCurrentState(&a, {});
  }
  LogCapture log;
  int owner = 0;
  FsmStateMachine<int> machine{owner};
  SceneState a{'a'}, b{'b'};
};

TEST_F(SceneMachineTest, ChangesImmediately) {
  machine.ChangeState(&b, {});
  EXPECT_EQ(g_changes, "+a-a+b");
  machine.RevertToPreviousState();
  EXPECT_EQ(g_changes, "+a-a+b-b+a");
}

TEST_F(SceneMachineTest, RefusesToRevertTheFirstState) {
  machine.RevertToPreviousState();
  EXPECT_TRUE(log.Has("can't use null state"));
  EXPECT_EQ(g_changes, "+a");
}

TEST_F(SceneMachineTest, IgnoresAChangeDuringAChange) {
  b.onEnter = [&] { machine.ChangeState(&a, {}); };
  machine.ChangeState(&b, {});
  EXPECT_EQ(g_changes, "+a-a+b");
  EXPECT_TRUE(log.Has("state is changing. ignore other changes"));
}

TEST_F(SceneMachineTest, CanChangeAgainAfterAnException) {
  b.onEnter = [] { throw std::runtime_error("no entry"); };
  EXPECT_THROW(machine.ChangeState(&b, {}), std::runtime_error);
  machine.ChangeState(&a, {});
  EXPECT_EQ(g_changes, "+a-a+b-b+a");
}

// ---- FSM, for the game itself

constexpr bool kWithTransitionScreen = true, kWithoutTransitionScreen = false;

struct GameState : FSMState<int> {
  explicit GameState(char name) : name(name) {}
  void Enter(int&) override { g_changes += Cat("+", name); }
  void Update(int&, float) override {}
  void Exit(int&) override { g_changes += Cat("-", name); }
  char name;
};

class GameMachineTest : public testing::Test {
 protected:
  void SetUp() override {
    Time() = Clock();
    g_changes.clear();
  }
  World world;
  int game = 0;
  GameState a{'a'}, b{'b'};
};

TEST_F(GameMachineTest, ChangesAfterADelayAndCallsBackAfterAnother) {
  FSM<int> machine(game);
  bool isOver = false;
  machine.ChangeState(&a, kWithoutTransitionScreen, [&] { isOver = true; });
  EXPECT_EQ(g_changes, "");
  world.Frame(0.11);
  EXPECT_EQ(g_changes, "+a");
  EXPECT_FALSE(isOver);
  world.Frame(0.1);
  EXPECT_TRUE(isOver);
}

TEST_F(GameMachineTest, ATransitionScreenTakesLonger) {
  FSM<int> machine(game);
  machine.ChangeState(&a, kWithTransitionScreen, nullptr);
  world.Frame(2.4);
  EXPECT_EQ(g_changes, "");
  world.Frame(0.2);
  EXPECT_EQ(g_changes, "+a");
}

TEST_F(GameMachineTest, RefusesNoStateAndTheCurrentState) {
  LogCapture log;
  FSM<int> machine(game);
  machine.CurrentState = &a;
  machine.ChangeState(nullptr, kWithoutTransitionScreen, nullptr);
  EXPECT_TRUE(log.Has("new state is null!"));
  machine.ChangeState(&a, kWithoutTransitionScreen, nullptr);
  EXPECT_TRUE(log.Has("the same as current state!"));
  world.Frame(1);
  EXPECT_EQ(g_changes, "");
}

TEST_F(GameMachineTest, ItsDestructorStopsDelayedChanges) {
  {
    FSM<int> machine(game);
    machine.ChangeState(&a, kWithoutTransitionScreen, nullptr);
    machine.ChangeState(&b, kWithTransitionScreen, nullptr);
  }
  world.Frame(3);
  EXPECT_EQ(g_changes, "");
}

}  // namespace
}  // namespace Vantrel
