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
  explicit Timer(float interval) : _interval(interval) {}
  bool Update(float deltaTime) {  // true: it is over
    float sum = _current + deltaTime;
    _current = sum < _interval ? sum : _interval;
    return _interval <= sum;
  }
  bool IsOver() const { return _current >= _interval; }
  float Normalize() const { return _interval <= 0 ? 1 : _current / _interval; }
  float Current() const { return _current; }
  float Interval() const { return _interval; }

 private:
  float _current = 0, _interval;
};

// One that also tells of each full cycle, once an update at the most.
class AdvancedTimer : public Timer {
 public:
  AdvancedTimer(float interval, float cycle) : Timer(interval), cycle(cycle) {}
  std::function<void(AdvancedTimer&)> onCycle, onEnd;
  float cycle, inCycle = 0;  // seconds; onCycle may change both
  bool Update(float deltaTime);
  void Pause() { _pause = true; }
  void Start() { _pause = false; }

 private:
  bool _pause = false;
};

}  // namespace Vantrel
