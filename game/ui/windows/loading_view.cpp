#include "game/ui/windows/loading_view.h"

#include "engine/base/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/template.h"
#include "game/framework/nodes/node_utils.h"
#include "game/framework/scene_fsm.h"
#include "game/text/localization_manager.h"

namespace Vantrel {

COMPONENT(UiLoadingController);
COMPONENT(SliderZero);

std::string LoadingProgressText(float percent) {
  return Format(Localised("&key.UI_loading_progress_text"), Format("{0:#0.0}", percent));
}

void UiLoadingController::OnFirstFrame() {
  EventDispatcher::Instance().AddEventListener(EventEnum::SPEED_UP_LOADING_ANIMATION,
                                               {this, &UiLoadingController::OnSpeedUpAnimation});
}

void UiLoadingController::OnSpeedUpAnimation(float timeScale) {
  for (const Ref<SkeletonGraphic>& art : {icon_, skeleton_})
    if (art) art->timeScale = timeScale;
  if (animator_) animator_->speed = timeScale;
}

// Unused.
void UiLoadingController::ReloadFromData() {
  if (nextArt_.empty() || !SceneFsm::Instance || !SceneFsm::Instance->ClientInited) return;
  Ref<Node> holder = node->Find("bgNode");
  DestroyAllChildren(holder);
  Ref<Node> art = MakeFromTemplate("UI/" + std::exchange(nextArt_, ""), holder);
  if (!art) return;
  icon_ = art->Find<SkeletonGraphic>("icon");
  skeleton_ = art->Find<SkeletonGraphic>("icon/XmasTree/New SkeletonGraphic");
  animator_ = art->Get<Animator>();
}

void UiLoadingController::OnDisable() {
  icon_ = skeleton_ = nullptr;
  animator_ = nullptr;
}

void UiLoadingController::OnDestroy() {
  EventDispatcher::Instance().RemoveEventListener(EventEnum::SPEED_UP_LOADING_ANIMATION,
                                                  {this, &UiLoadingController::OnSpeedUpAnimation});
}

void SliderZero::OnDisable() {
  if (slider) slider->Set(0);
  if (text) text->SetText(LoadingProgressText(0));
}

}  // namespace Vantrel
