// Plays the effect on its node while the progress bar around it fills. Layouts put UI/Kit/FillSparkle on the bar's filled part.
#pragma once

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class FillSparkle : public Component {
  DESCRIBED(FillSparkle, Component);

 public:
  void OnFrame(float seconds) override;
  void OnDisable() override { SetPlaying(false); }

 private:
  void SetPlaying(bool playing);
  bool isPlaying_ = false;
  float value_ = 0;                // the bar's value in the last frame
  float secondsUntilStopped_ = 0;  // after this time without a movement, the bar counts as stopped
};

}  // namespace Vantrel
