#include "game/framework/game.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/scene/world.h"

namespace Vantrel {
namespace {

std::string g_calls;

template <char Name>
struct RecordingSubSystem : GlobalSystem<RecordingSubSystem<Name>>, IInitable, IStart, IUpdatable, IOnApplicationPause {
  void Record(std::string_view call) { g_calls += Cat(Name, ".", call, " "); }
  void Init() override {
    EXPECT_FALSE(this->Instance) << "Instance must be empty until Init has run";
    Record("init");
  }
  void Release() override { Record("release"); }
  void Start() override { Record("start"); }
  void Update(float) override {
    if (throws) throw std::runtime_error("broken");
    Record("update");
  }
  void OnApplicationPause(bool pause) override { Record(pause ? "pause" : "resume"); }
  static inline bool throws = false;
};

class TestGame : public Game {
  void InitSubSystems() override {
    subSystems.AddGroup("Framework");
    subSystems.AddSubSystem<RecordingSubSystem<'a'>>();
    subSystems.AddSubSystem<RecordingSubSystem<'b'>>();
    subSystems.AddGroup("Gameplay");
    subSystems.AddSubSystem<RecordingSubSystem<'c'>>();
  }
};
struct TestMain : Main {
  std::unique_ptr<Game> CreateGame() override { return std::make_unique<TestGame>(); }
};

class GameTest : public testing::Test {
 protected:
  void SetUp() override {
    Time() = Clock();
    g_calls.clear();
  }
  std::string CallsInNextFrame() {
    g_calls.clear();
    world->Frame(0.1);
    return g_calls;
  }
  std::unique_ptr<World> world = std::make_unique<World>();
};

TEST_F(GameTest, SubsystemsRunInOrderAndAreReleasedInReverse) {
  Node::Create("root", nullptr)->Add<TestMain>();
  EXPECT_EQ(g_calls, "a.init b.init c.init ");
  EXPECT_EQ(CallsInNextFrame(), "a.start b.start c.start a.update b.update c.update ");
  g_calls.clear();
  world->Pause(true);
  EXPECT_EQ(g_calls, "a.pause b.pause c.pause ");
  g_calls.clear();
  world.reset();
  EXPECT_EQ(g_calls, "c.release b.release a.release ");
  EXPECT_EQ(RecordingSubSystem<'a'>::Instance, nullptr);
}

TEST_F(GameTest, AnExceptionSkipsTheOtherSubsystemsInThisFrameOnly) {
  LogCapture log;
  Node::Create("root", nullptr)->Add<TestMain>();
  CallsInNextFrame();
  RecordingSubSystem<'b'>::throws = true;
  EXPECT_EQ(CallsInNextFrame(), "a.update ");
  EXPECT_TRUE(log.Has("broken"));
  RecordingSubSystem<'b'>::throws = false;
  EXPECT_EQ(CallsInNextFrame(), "a.update b.update c.update ");
}

TEST_F(GameTest, ASubsystemNeedsAGroupAndAGroupNeedsItsOwnName) {
  LogCapture log;
  SubSystemManager manager;
  EXPECT_FALSE(manager.AddSubSystem<RecordingSubSystem<'x'>>()) << "there is no group yet";
  EXPECT_TRUE(manager.AddSubSystem<RecordingSubSystem<'x'>>("New"));
  EXPECT_FALSE(manager.AddGroup("New"));
  EXPECT_TRUE(log.Has("there are two groups of subsystems called New"));
}

struct Unordered : SubSystem {};
TEST_F(GameTest, LogsASubsystemThatIsMissingInTheOrder) {
  RegisterSubSystem("Unordered", []() -> std::unique_ptr<SubSystem> { return std::make_unique<Unordered>(); });
  LogCapture log;
  MyGame game;
  game.Init();
  EXPECT_TRUE(log.Has("Unordered isn't in kSubSystemOrder"));
  game.Release();
}

struct Postman : Manager<Postman> {};
TEST_F(GameTest, InstanceReturnsAManagerThatExistsAlready) {
  Ref<Postman> existing = Node::Create("Postman", world->PersistentRoot())->Add<Postman>();
  EXPECT_EQ(&Postman::Instance(), existing.get());
}

}  // namespace
}  // namespace Vantrel
