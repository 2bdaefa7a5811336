// For layouts whose text has to fill its rectangle: takes the largest size that fits its height, between two ends and never
// above the label's own. Late texts count for three seconds. A label's `shrinks` is enough where it needn't grow again.
#pragma once

#include "engine/ui/label.h"

namespace Vantrel {
using namespace engine;

class BMFontScale : public Component {
  DESCRIBED(BMFontScale, Component);
  FIELD(int, min_size, 10);
  FIELD(int, max_size, 40);

 public:
  void OnFirstFrame() override;
  void OnFrame(float seconds) override;

 private:
  void ScaleBMFont(Label& text) const;
  float usualSize_ = 0, leftToWatch_ = 3;  // seconds
};

}  // namespace Vantrel
