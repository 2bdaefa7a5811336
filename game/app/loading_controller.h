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

class LoadingController : public Component {
 public:
  void SetThroughParm(Arguments arguments);  // what the next scene gets; the first is its SceneType

  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame(float) override;
  void OnDestroy() override;

 private:
  void SetLoadingPercentage(float progress);
  void ShowTip();
  void ClearTheStage() const;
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
  void OnFile(const DownloadFileEvent& event) { diskFull_ |= event.stage == "DiskFullException"; }

  // Where the bar stands when a stage is over.
  static constexpr float kPatchVersionOver = 5, kAppVersionCheckOver = 10, kResDownloadOver = 70, kConfigLoadOver = 85,
                         kNextSceneLoadOver = 90, kResPreloadOver = 100;

  Ref<Slider> slider_;
  Ref<Label> text_, tip_;
  double tipShown_ = 0;  // of the tip
  Arguments params_;
  SceneType nextScene_ = SceneType::Non;
  int hotel_ = 0;  // that the player comes to
  float shownProgress_ = 0, toProgress_ = 0;
  EventListeners listeners_;
  bool diskFull_ = false;
};

}  // namespace Vantrel
