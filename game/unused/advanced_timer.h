// A countdown that also calls onCycle each time `cycle` seconds have passed, at most once per update.
#pragma once

#include <functional>

#include "game/framework/timers.h"

namespace Vantrel {

class AdvancedTimer : public Timer {
 public:
  AdvancedTimer(float interval, float cycle) : Timer(interval), cycle(cycle) {}
  std::function<void(AdvancedTimer&)> onCycle, onEnd;
  float cycle;
  float sinceLastCycle = 0;  // seconds; onCycle may change this and `cycle`
  bool Update(float deltaTime);
  void Pause() { paused_ = true; }
  void Start() { paused_ = false; }

 private:
  bool paused_ = false;
};

}  // namespace Vantrel
