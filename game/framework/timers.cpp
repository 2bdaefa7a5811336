#include "game/framework/timers.h"

#include <map>
#include <mutex>

#include "engine/base/clock.h"
#include "engine/base/worker.h"
#include "game/framework/delays.h"
#include "game/framework/manager.h"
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

// The main loop lets the time pass; one lock covers look-up, timer and removal, so that no call can fall between them.
class KeyTimers : public Manager<KeyTimers> {
 public:
  void Debounce(const std::string& key, int timeMs, std::function<void()> action) {
    std::lock_guard lock(lock_);
    Entry& entry = DebounceDic.try_emplace(key, Entry{timeMs / 1000.0, std::move(action)}).first->second;
    entry.due = 0;
  }
  bool Throttle(const std::string& key, int timeMs) {  // false: it rests
    std::lock_guard lock(lock_);
    return ThrottleDic.try_emplace(key, Entry{timeMs / 1000.0}).second;
  }
  void OnFrame(float) override {
    std::lock_guard lock(lock_);
    double now = Time().unscaledTime;
    for (auto* timers : {&DebounceDic, &ThrottleDic})
      for (auto i = timers->begin(); i != timers->end();) {
        auto timer = i++;
        Entry& entry = timer->second;
        if (entry.due == 0) entry.due = now + entry.wait;
        if (entry.due > now) continue;
        if (entry.action) worker_.Do(std::move(entry.action));
        timers->erase(timer);
      }
  }

 private:
  struct Entry {
    double wait;  // seconds
    std::function<void()> action;
    double due = 0;  // 0: the wait begins with the next frame
  };
  std::mutex lock_;
  std::map<std::string, Entry> DebounceDic, ThrottleDic;
  Worker worker_;
};

void DelayAction::Debounce(const std::string& key, int timeMs, std::function<void()> action) {
  KeyTimers::Instance().Debounce(key, timeMs, std::move(action));
}
void DelayAction::Throttle(const std::string& key, int timeMs, const std::function<void()>& action) {
  if (KeyTimers::Instance().Throttle(key, timeMs)) action();
}

}  // namespace Vantrel
