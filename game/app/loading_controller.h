// The way from one scene to the next, behind the loading panel.
//
// Stages follow each other; each moves the aim of the bar, which never goes back. docs/start.md tells the whole road.
#pragma once

#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/framework/events.h"
#include "game/framework/scene_fsm.h"
#include "game/resources/download_manager.h"
#include "game/resources/version_manager.h"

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

  // The stages, each started by the one before it. Those of the packs are in loading_resources.cpp.
  void FirstRunAppCheck();
  Routine<> PatchVersionAfterOverLayInstall();
  void AppVersionCheck();
  void OnVersionCheckOver(AppUpdateResult result);
  Routine<> CheckNextSceneResourceVersion();
  Routine<> LoadConfig();
  Routine<> PreloadResources();

  bool CanOfflineEnterNextScene() const;
  void TipNetworkError();
  void LoadAgain(bool offline);

  void OnPrivacyAccepted();
  void OnPrivacyRefused();
  void OnDownloadError() { TipNetworkError(); }
  void OnFile(const DownloadFileEvent& event) { diskFull |= event.stage == "DiskFullException"; }
  void BackButtonCallback();

  // Where the bar stands when a stage is over.
  static constexpr float PATCH_VERSION_OVER = 5, APP_VERSION_CHECK_OVER = 10, RES_DOWNLOAD_OVER = 70, CONFIG_LOAD_OVER = 85,
                         NEXT_SCENE_LOAD_OVER = 90, RES_PRELOAD_OVER = 100;

  Ref<Slider> slider;
  Ref<Label> loadingText, loadingTips;
  double lastUpdate = 0;  // of the tip
  Arguments parms;
  SceneType mNextSceneType = SceneType::Non;
  float displayProgress = 0, toProgress = 0;
  EventListeners listeners_;
  bool ClickedBackButton = false, diskFull = false;
};

}  // namespace Vantrel
