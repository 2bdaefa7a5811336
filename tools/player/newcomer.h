// Somebody who plays the whole game for the first time: taps what guides point at, the button that every window asks for, and runs
// the hotel as the simulated player does.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "tools/player/player.h"

namespace Vantrel {

class Newcomer {
 public:
  std::function<void(const std::string& what)> looks = [](auto&) {};  // at each new thing that he sees
  std::function<float()> frame;                                       // lets time pass, and tells how many seconds

  float reads = 0.8f;           // seconds for what a guide says, before he does anything
  const char* skill = "average";
  bool hasTime = false;  // to wait for energy; else he gets what he needs

  Newcomer();
  void Play();  // for a moment
  bool IsStuck() const {
    return idle_ > 40 || same_ > 400;
  }  // nothing to tap, also when a payment has given up; or all taps lead to nothing
  const std::string& Sees() const { return sees_; }
  float LongestWait() const { return longestWait_; }  // seconds in which no level gave him anything to tap

 private:
  void Pass(float seconds);
  void PlayLevel(float seconds);
  bool TapWindow();                       // false: none asks for anything
  bool TapMainScreen();
  void See(const std::string& what);
  std::unique_ptr<Player> player_;        // in a level
  std::string sees_, heard_;                // heard: what was said while he could play on
  float idle_ = 0, same_ = 0, inLevel_ = 0;  // seconds: without a tap; with the same thing before him
  float waits_ = 0, longestWait_ = 0;
  float step_ = 1 / 30.0f;  // seconds of the last frame
};

}  // namespace Vantrel
