// The way from one scene to the next, behind the loading panel.
//
// Stages follow each other; each moves the aim of the bar, which never goes back. docs/start.md tells the whole road.
#pragma once

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/framework/events.h"
#include "game/framework/scene_fsm.h"

namespace Vantrel {

class LoadingContrller : public Component {
 public:
  void SetThroughParm(Arguments parms);  // what the next scene gets; the first is its SceneType

  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame(float) override;
  void OnDestroy() override;

 private:
  void SetLoadingPrecentage(float progress);
  void ShowTip();
  void ReportProgress();

  Routine<> LoadConfig();
  Routine<> PreloadResources();

  void OnPrivacyAccepted(BaseEvent&);
  void BackButtonCallback();

  Ref<Slider> slider;
  Ref<Label> loadingText, loadingTips;
  double lastUpdate = 0;  // of the tip
  Arguments parms;
  SceneType mNextSceneType = SceneType::Non;
  float displayProgress = 0, toProgress = 0;
  bool ClickedBackButton = false;
};

}  // namespace Vantrel
