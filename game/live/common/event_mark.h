// What a button of the main screen's list says besides its time: a red point, a glow and a hop while something waits behind it, else
// "New" until the first tap, and a shake when it is nearly over.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/component_class.h"

namespace Vantrel {
using namespace engine;

class EventMark : public Component {
  DESCRIBED(EventMark, Component);

 public:
  void MarkNew(const std::string& key);  // the profile remembers who has been tapped
  std::function<bool()> waits = [] { return false; };
  std::function<bool()> ends = [] { return false; };
  void OnFirstFrame() override { Show(); }
  void OnFrame(float seconds) override;

 private:
  void Show();
  std::string key_;
  float sinceShown_ = 0;
  int seconds_ = 0;
};

}  // namespace Vantrel
