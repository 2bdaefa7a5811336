#include "game/ui/widgets/fill_sparkle.h"

#include "engine/animation/effect.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/slider.h"

namespace Vantrel {

COMPONENT(FillSparkle);

// A bar fills if it moves forwards twice in quick succession. A single change only shows another value, for example when a window
// opens.
void FillSparkle::OnFrame(float seconds) {
  constexpr float kMaxPauseSeconds = 0.15f;  // some bars don't move in every frame
  const Ref<Slider> bar = node->GetInParents<Slider>();
  if (!bar) return;  // the gallery shows this part of the kit alone
  const bool rises = bar->value > value_;
  value_ = bar->value;
  secondsUntilStopped_ -= seconds;
  const bool hasJustRisen = secondsUntilStopped_ > 0;
  if (!hasJustRisen) SetPlaying(false);
  else if (rises) SetPlaying(true);
  if (rises) secondsUntilStopped_ = kMaxPauseSeconds;
}

void FillSparkle::SetPlaying(bool playing) {
  if (playing == isPlaying_) return;
  isPlaying_ = playing;
  const Ref<Effect> effect = node->Get<Effect>();
  if (!effect) return;  // the node is being destroyed
  if (playing) effect->Play();
  else effect->Stop();
}

}  // namespace Vantrel
