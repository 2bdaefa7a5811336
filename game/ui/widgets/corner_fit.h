// On what hangs in a corner of the screen: long ones have round ends, and there it stands further in.
#pragma once

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class CornerFit : public Component {
  DESCRIBED(CornerFit, Component);

 public:
  void OnEnable() override { OnFrame(0); }
  void OnFrame(float) override;

 private:
  bool isFurtherIn_ = false;
};

}  // namespace Vantrel
