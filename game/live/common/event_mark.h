// Draws attention to a button in the main screen's event list. While a reward can be claimed, the button hops and has a red dot
// and a glow. Otherwise it says "New" until the first tap or reward, and shakes when the event is about to end.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/component_class.h"

namespace Vantrel {
using namespace engine;

class EventMark : public Component {
  DESCRIBED(EventMark, Component);

 public:
  void MarkNew(const std::string& key);  // shows "New" until the first tap or reward; the profile remembers it under `key`
  std::function<bool()> hasReward = [] { return false; };
  std::function<bool()> endsSoon = [] { return false; };
  void OnFirstFrame() override { Show(); }
  void OnFrame(float seconds) override;

 private:
  void Show();
  std::string key_;
  float sinceShow_ = 0;  // seconds since the last Show()
  int seconds_ = 0;  // since the button was made
};

}  // namespace Vantrel
