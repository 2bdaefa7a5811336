#include "game/framework/timers.h"

#include <map>
#include <mutex>
#include <set>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "game/framework/delays.h"
#include "game/framework/manager.h"
#include "game/framework/routine_manager.h"

namespace Vantrel {

RoutineHandle TimeScheduler::Schedule(float delay, Task task) {
  RoutineManager* host = RoutineManager::Instance;
  return host ? host->StartRoutine(DelayWork(delay, std::move(task))) : RoutineHandle();
}

bool AdvancedTimer::Update(float deltaTime) {
  if (paused_) return false;
  inCycle += deltaTime;
  if (cycle <= inCycle) {
    if (onCycle) onCycle(*this);
    inCycle -= cycle;
  }
  if (!Timer::Update(deltaTime)) return false;
  if (onEnd) onEnd(*this);
  return true;
}

// What is due later, by key. Only the main loop uses it: other threads hand their wishes over.
class KeyTimers : public Manager<KeyTimers> {
 public:
  ~KeyTimers() override { Rest().clear(); }
  void Set(const std::string& key, int timeMs, std::function<void()> action) {
    waiting_[key] = {Time().unscaledTime + timeMs / 1000.0, std::move(action)};
  }
  void OnFrame(float) override {
    const double now = Time().unscaledTime;
    std::vector<std::pair<std::string, std::function<void()>>> due;  // which may ask for more
    std::erase_if(waiting_, [&](auto& entry) {
      if (entry.second.due > now) return false;
      due.emplace_back(entry.first, std::move(entry.second.action));
      return true;
    });
    for (auto& [key, action] : due) Guarded(key, action);
  }

  static std::mutex& RestLock() {
    static std::mutex lock;
    return lock;
  }
  static std::set<std::string>& Rest() {  // keys whose calls are dropped
    static std::set<std::string> keys;
    return keys;
  }

 private:
  struct Entry {
    double due;  // of the clock's real seconds
    std::function<void()> action;
  };
  std::map<std::string, Entry> waiting_;
};

void DelayAction::Debounce(const std::string& key, int timeMs, std::function<void()> action) {
  if (!action) return;
  OnMainLoop([key, timeMs, action = std::move(action)] { KeyTimers::Instance().Set(key, timeMs, action); });
}

void DelayAction::Throttle(const std::string& key, int timeMs, const std::function<void()>& action) {
  {
    std::lock_guard lock(KeyTimers::RestLock());
    if (!KeyTimers::Rest().insert(key).second) return;
  }
  OnMainLoop([key, timeMs] {
    KeyTimers::Instance().Set("throttle " + key, timeMs, [key] {
      std::lock_guard lock(KeyTimers::RestLock());
      KeyTimers::Rest().erase(key);
    });
  });
  action();
}

}  // namespace Vantrel
