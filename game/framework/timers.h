// Work that waits: once after a delay, once after a burst of calls, or at most once in a while.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/routine.h"

namespace Vantrel {
using namespace engine;

struct TimeScheduler {
  using Task = std::function<void()>;
  static RoutineHandle Schedule(float delay, Task task);  // seconds of game time
  static void Stop(RoutineHandle handle) { handle.Stop(); }
};

// Per key, from any thread; in real time, also while the game is held.
struct DelayAction {
  // Runs the action on the main loop, once, `timeMs` after the last call of a burst. The last call's action counts.
  static void Debounce(const std::string& key, int timeMs, std::function<void()> action);
  // Runs the action at once, on the caller's thread, and drops all calls with that key for `timeMs`.
  static void Throttle(const std::string& key, int timeMs, const std::function<void()>& action);
};

// A countdown that its owner advances.
class Timer {
 public:
  explicit Timer(float interval) : interval_(interval) {}
  bool Update(float deltaTime) {  // true: it is over
    float sum = current_ + deltaTime;
    current_ = sum < interval_ ? sum : interval_;
    return interval_ <= sum;
  }
  bool IsOver() const { return current_ >= interval_; }
  float Normalize() const { return interval_ <= 0 ? 1 : current_ / interval_; }
  float Current() const { return current_; }
  float Interval() const { return interval_; }

 private:
  float current_ = 0, interval_;
};

// One that also tells of each full cycle, once an update at the most.
class AdvancedTimer : public Timer {
 public:
  AdvancedTimer(float interval, float cycle) : Timer(interval), cycle(cycle) {}
  std::function<void(AdvancedTimer&)> onCycle, onEnd;
  float cycle, inCycle = 0;  // seconds; onCycle may change both
  bool Update(float deltaTime);
  void Pause() { paused_ = true; }
  void Start() { paused_ = false; }

 private:
  bool paused_ = false;
};

}  // namespace Vantrel
