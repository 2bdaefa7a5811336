// The panel that covers the screen while the game loads: its art, and the bar that starts anew each time.
#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/skeleton_graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/framework/events.h"

namespace Vantrel {
using namespace engine;

namespace EventEnum {
// clang-format off: one event a line
EVENT(SPEED_UP_LOADING_ANIMATION, float);  // time scale of its skeletons
// clang-format on
}  // namespace EventEnum

class UiLoadingController : public Component {
  DESCRIBED(UiLoadingController, Component);

 public:
  // Art for one time in place of the world's own; shown by the next ReloadFromData.
  static void SetLoadingTemplate(std::string name) { nextArt_ = std::move(name); }
  void ReloadFromData();

  void OnFirstFrame() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void OnSpeedUpAnimation(float timeScale);
  static inline std::string nextArt_;
  Ref<SkeletonGraphic> icon_, skeleton_;
  Ref<Animator> animator_;
};

class SliderZero : public Component {
  DESCRIBED(SliderZero, Component);
  FIELD(Ref<Slider>, slider);
  FIELD(Ref<Label>, text);

 public:
  void OnDisable() override;
};

// "37.5%" in the player's language.
std::string LoadingProgressText(float percent);

}  // namespace Vantrel
