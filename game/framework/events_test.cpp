#include "game/framework/events.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace Vantrel {
namespace {

constexpr EventName<> kFirst{"first"}, kSentByFirst{"sent by first"}, kThrowing{"throwing"};
constexpr EventName<int, std::string> kWithValues{"with values"};

struct TestListener : Component {
  void OnFirst() {
    calls += "first ";
    Send(kSentByFirst);
  }
  void OnSentByFirst() { calls += "sentByFirst "; }
  void OnValues(int number, const std::string& text) { calls += Cat(number, text, " "); }
  void OnThrowing() {
    calls += "throwing ";
    throw std::runtime_error("failed");
  }
  std::string TakeCalls() { return std::exchange(calls, ""); }
  std::string calls;
};

class EventsTest : public testing::Test {
 protected:
  void SetUp() override { Time() = Clock(); }
  std::string CallsInNextFrame() {
    world.Frame(0.1);
    return listener->TakeCalls();
  }
  World world;
  Ref<TestListener> listener = Node::Create("listener", nullptr)->Add<TestListener>();
  EventDispatcher& events = EventDispatcher::Instance();
};

TEST_F(EventsTest, ArriveInTheNextFrameInTheOrderOfSending) {
  events.AddEventListener(kFirst, {listener.get(), &TestListener::OnFirst});
  events.AddEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  events.AddEventListener(kSentByFirst, {listener.get(), &TestListener::OnSentByFirst});
  EXPECT_TRUE(Send(kFirst));
  EXPECT_TRUE(Send(kWithValues, 1, "!"));
  EXPECT_EQ(listener->calls, "");
  EXPECT_EQ(CallsInNextFrame(), "first 1! sentByFirst ");
}

TEST_F(EventsTest, AnExceptionDelaysTheRestUntilTheNextFrame) {
  LogCapture log;
  events.AddEventListener(kThrowing, {listener.get(), &TestListener::OnThrowing});
  events.AddEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  Send(kThrowing);
  Send(kWithValues, 2, "");
  EXPECT_EQ(CallsInNextFrame(), "throwing ");
  EXPECT_EQ(CallsInNextFrame(), "2 ");
}

TEST_F(EventsTest, AListenerThatWasAddedTwiceMustBeRemovedTwice) {
  for (int i = 0; i < 2; ++i) events.AddEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  Send(kWithValues, 3, "");
  EXPECT_EQ(CallsInNextFrame(), "3 3 ");
  events.RemoveEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  Send(kWithValues, 4, "");
  EXPECT_EQ(CallsInNextFrame(), "4 ");
  events.RemoveEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  EXPECT_FALSE(Send(kWithValues, 5, "")) << "nobody listens";
}

TEST_F(EventsTest, EventListenersCatchExceptionsSoThatOthersAreCalled) {
  LogCapture log;
  EventListeners listeners;
  listeners.Add(kThrowing, {listener.get(), &TestListener::OnThrowing});
  listeners.Add(kThrowing, {listener.get(), &TestListener::OnSentByFirst});  // any second listener
  EXPECT_TRUE(SendNow(kThrowing));
  EXPECT_EQ(listener->TakeCalls(), "throwing sentByFirst ");
  EXPECT_TRUE(log.Has("failed"));
  Send(kThrowing);
  EXPECT_EQ(CallsInNextFrame(), "throwing sentByFirst ");
}

TEST_F(EventsTest, EventListenersRemoveOneListenerOrAll) {
  EventListeners listeners;
  listeners.Add(kWithValues, {listener.get(), &TestListener::OnValues});
  listeners.Add(kSentByFirst, {listener.get(), &TestListener::OnSentByFirst});
  listeners.Remove(kSentByFirst, {listener.get(), &TestListener::OnSentByFirst});
  EXPECT_FALSE(listeners.Has(kSentByFirst, {listener.get(), &TestListener::OnSentByFirst}));
  EXPECT_FALSE(SendNow(kSentByFirst));
  EXPECT_TRUE(SendNow(kWithValues, 1, ""));
  listeners.RemoveAll();
  EXPECT_FALSE(SendNow(kWithValues, 2, ""));
  EXPECT_EQ(listener->calls, "1 ");
}

TEST_F(EventsTest, TwoEventsWithTheSameTextMustHaveTheSamePayload) {
  LogCapture log;
  constexpr EventName<int> kSameText{"with values"};
  events.AddEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  events.AddEventListener(kSameText, [&](int) { listener->calls += "never "; });
  SendNow(kSameText, 1);
  EXPECT_EQ(CallsInNextFrame(), "");
  EXPECT_TRUE(log.Has("two events \"with values\""));
}

TEST_F(EventsTest, OtherThreadsMaySendWhileListenersAreAdded) {
  constexpr EventName<int> kAdd{"add"};
  constexpr int kThreads = 4, kEventsPerThread = 200;
  std::atomic<int> sum = 0, sent = 0;
  events.AddEventListener(kAdd, [&](int value) { sum += value; });
  std::vector<std::thread> threads;
  for (int t = 0; t < kThreads; ++t)
    threads.emplace_back([&] {
      for (int i = 0; i < kEventsPerThread; ++i) sent += Send(kAdd, 1);
    });
  for (const char* text : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
    events.AddEventListener(EventName<>{text}, [] {});
    world.Frame(0.1);
  }
  for (std::thread& thread : threads) thread.join();
  world.Frame(0.1);
  EXPECT_EQ(sent, kThreads * kEventsPerThread);
  EXPECT_EQ(sum, sent);
}

// The queue is locked while events are delivered. A listener that waits for another thread's Send would block for ever.
TEST_F(EventsTest, SendGivesUpIfTheQueueStaysLocked) {
  bool isSent = true;
  events.AddEventListener(kFirst, [&] { std::thread([&] { isSent = Send(kSentByFirst); }).join(); });
  events.AddEventListener(kSentByFirst, {listener.get(), &TestListener::OnSentByFirst});
  events.AddEventListener(kWithValues, {listener.get(), &TestListener::OnValues});
  Send(kFirst);
  Send(kWithValues, 1, "");
  EXPECT_EQ(CallsInNextFrame(), "1 ");
  EXPECT_FALSE(isSent);
}

}  // namespace
}  // namespace Vantrel
