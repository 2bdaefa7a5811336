// All time of a run comes from this one clock, so that a test can step it by hand and a headless run can hurry.
#pragma once

#include <cstdint>

namespace engine {

class Clock {
 public:
  // One frame further. The scaled times follow timeScale; 0 holds them.
  void Step(double seconds) {
    ++frame;
    unscaledDelta = static_cast<float>(seconds);
    delta = static_cast<float>(seconds * timeScale);
    unscaledTime += seconds;
    time += seconds * timeScale;
  }
  // Milliseconds since 1970, UTC: the machine's, until SetUtc makes it run with this clock.
  std::int64_t UtcMillis() const;
  void SetUtc(std::int64_t millis) {
    utcAtStart_ = millis - wrongBy - static_cast<std::int64_t>(unscaledTime * 1000);
    ownUtc_ = true;
  }
  bool HasOwnUtc() const { return ownUtc_; }
  std::int64_t wrongBy = 0;  // milliseconds: the device's clock in a test, whose server knows the right time

  std::int64_t frame = 0;
  float delta = 0, unscaledDelta = 0;  // seconds of this frame
  double time = 0, unscaledTime = 0;   // seconds since the start
  float timeScale = 1;

 private:
  std::int64_t utcAtStart_ = 0;
  bool ownUtc_ = false;
};

Clock& Time();

}  // namespace engine
