#include "game/framework/timers.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/log.h"
#include "game/framework/delays.h"
#include "game/framework/routine_manager.h"

namespace Vantrel {

RoutineHandle TimeScheduler::Schedule(float delay, Task task) {
  RoutineManager* host = RoutineManager::Instance;
  return host ? host->StartRoutine(CommonUtils::DelayWork(delay, std::move(task))) : RoutineHandle();
}

bool AdvancedTimer::Update(float deltaTime) {
  if (_pause) return false;
  inCycle += deltaTime;
  if (cycle <= inCycle) {
    if (onCycle) onCycle(*this);
    inCycle -= cycle;
  }
  if (!Timer::Update(deltaTime)) return false;
  if (onEnd) onEnd(*this);
  return true;
}

namespace {

using Clock = std::chrono::steady_clock;

// One thread waits for all keys; one lock covers look-up, timer and removal, so that no call can fall between them.
class KeyTimers {
 public:
  ~KeyTimers() {
    {
      std::lock_guard lock(lock_);
      ends_ = true;
    }
    changed_.notify_one();
    if (thread_.joinable()) thread_.join();
  }
  // Starts or restarts the key's timer. False: it was running already, and keeps its action.
  bool Set(const std::string& key, int timeMs, std::function<void()> action, bool restarts) {
    std::lock_guard lock(lock_);
    auto [entry, isNew] = timers_.try_emplace(key);
    if (isNew) entry->second.wait = std::chrono::milliseconds(std::max(1, timeMs)), entry->second.action = std::move(action);
    if (isNew || restarts) entry->second.due = Clock::now() + entry->second.wait;
    if (!thread_.joinable()) thread_ = std::thread([this] { Run(); });
    changed_.notify_one();
    return isNew;
  }

 private:
  struct Entry {
    Clock::duration wait;
    Clock::time_point due;
    std::function<void()> action;
  };
  void Run() {
    std::unique_lock lock(lock_);
    while (!ends_) {
      auto next = std::min_element(timers_.begin(), timers_.end(), [](auto& a, auto& b) { return a.second.due < b.second.due; });
      if (next == timers_.end()) {
        changed_.wait(lock);
      } else if (next->second.due > Clock::now()) {
        changed_.wait_until(lock, next->second.due);
      } else {
        std::function<void()> action = std::move(next->second.action);
        timers_.erase(next);
        lock.unlock();
        if (action) Guarded("a debounced action", action);
        lock.lock();
      }
    }
  }
  std::mutex lock_;
  std::condition_variable changed_;
  std::map<std::string, Entry> timers_;
  std::thread thread_;
  bool ends_ = false;
};

}  // namespace

void DelayAction::Debounce(const std::string& key, int timeMs, std::function<void()> action) {
  static KeyTimers timers;
  timers.Set(key, timeMs, std::move(action), true);
}
void DelayAction::Throttle(const std::string& key, int timeMs, std::function<void()> action) {
  static KeyTimers timers;
  if (timers.Set(key, timeMs, nullptr, false)) action();
}

}  // namespace Vantrel
