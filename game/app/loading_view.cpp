#include "game/app/loading_view.h"

#include "engine/base/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/template.h"
#include "game/framework/event_names.h"
#include "game/framework/node_utils.h"
#include "game/framework/scene_fsm.h"
#include "game/text/localization_manager.h"

namespace Vantrel {

COMPONENT(UiLoadingController);
COMPONENT(SliderZero);

std::string LoadingProgressText(float percent) {
  return Format(LocalizationManager::Instance().GetLocalizedString("&key.UI_loading_progress_text"), Format("{0:#0.0}", percent));
}

void UiLoadingController::OnFirstFrame() {
  EventDispatcher::Instance().AddEventListener(EventEnum::SPEED_UP_LOADING_ANIMATION,
                                               {this, &UiLoadingController::OnSpeedUpAnimation});
}

void UiLoadingController::OnSpeedUpAnimation(float timeScale) {
  for (const Ref<SkeletonGraphic>& art : {IconSkeleton, Skeleton})
    if (art) art->timeScale = timeScale;
  if (m_Animator) m_Animator->speed = timeScale;
}

void UiLoadingController::ReloadFromData() {
  if (CurrLoadingTemplate.empty() || !SceneFsm::mInstance || !SceneFsm::mInstance->ClientInited) return;
  Ref<Node> holder = node->Find("bgNode");
  CommonUtils::DestroyAllChildren(holder);
  Ref<Node> art = MakeFromTemplate("UI/" + std::exchange(CurrLoadingTemplate, ""), holder);
  if (!art) return;
  IconSkeleton = art->Find<SkeletonGraphic>("icon");
  Skeleton = art->Find<SkeletonGraphic>("icon/XmasTree/New SkeletonGraphic");
  m_Animator = art->Get<Animator>();
}

void UiLoadingController::OnDisable() {
  IconSkeleton = Skeleton = nullptr;
  m_Animator = nullptr;
}

void UiLoadingController::OnDestroy() {
  EventDispatcher::Instance().RemoveEventListener(EventEnum::SPEED_UP_LOADING_ANIMATION,
                                                  {this, &UiLoadingController::OnSpeedUpAnimation});
}

void SliderZero::OnDisable() {
  if (m_Slider) m_Slider->Set(0);
  if (m_Text) m_Text->SetText(LoadingProgressText(0));
}

}  // namespace Vantrel
