#include "game/app/loading_controller.h"
#include "game/home/room_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "game/app/loading_view.h"
#include "game/app/start_steps.h"
#include "game/bi/hotel_bi.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/event_names.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/sdk/device/back_key.h"
#include "game/sdk/device/privacy_model.h"
#include "game/session/client_mgr.h"
#include "game/text/locale_config_manager.h"
#include "game/ui/windows/check_chain.h"
#include "game/ui/windows/notice_controller.h"
#include "game/ui/windows/ui_root.h"
#include "game/world/hotel_map_model.h"

namespace Vantrel {

using GameEvent = Protocol::BiEventBrightvale;

constexpr double kTipSeconds = 5;

// The statistics hear of the first loading of a run only.
static bool collectBIEvent = true, bIEventLoadingStart = true;

void LoadingContrller::SetThroughParm(Arguments objs) {
  parms = std::move(objs);
  mNextSceneType = std::any_cast<SceneType>(parms.at(0));
}

void LoadingContrller::OnCreate() {
  listeners_.Add(EventEnum::DOWNLOAD_ERROR, {this, &LoadingContrller::OnDownloadError});
  listeners_.Add(EventEnum::GDPR_ACCEPTED, {this, &LoadingContrller::OnPrivacyAccepted});
  listeners_.Add(EventEnum::GDPR_REFUSED, {this, &LoadingContrller::OnPrivacyRefused});
  EventManager::Instance().Subscribe<DownloadFileEvent>({this, &LoadingContrller::OnFile});
}

void LoadingContrller::OnDestroy() {
  listeners_.RemoveAll();
  EventManager::Instance().Unsubscribe<DownloadFileEvent>({this, &LoadingContrller::OnFile});
  BackKey::Instance().RemoveBackButtonCallback({this, &LoadingContrller::BackButtonCallback});
}

void LoadingContrller::OnFirstFrame() {
  AudioManager::StopAllMusic();
  Ref<Node> bar = UIRoot::Instance().mUILoading->Find("Slider");
  slider = bar->Get<Slider>();
  loadingText = bar->Find<Label>("progressinfo");
  loadingTips = bar->Find<Label>("loadingtips/Text");
  if (NetworkState() == Network::None) VersionManager::Instance().StartOfflineMode();
  LocaleConfigManager::Instance().LoadBakLocale();
  SetLoadingPrecentage(0);
  ShowTip();
  BackKey::Instance().AddBackButtonCallback({this, &LoadingContrller::BackButtonCallback});
  if (PrivacyModel::ShouldShowPrivacy()) PrivacyModel::TryToShowPrivacy();
  else FirstRunAppCheck();
}

void LoadingContrller::OnPrivacyAccepted() {
  PrivacyModel::SetPrivacyAgreed(true);
  FirstRunAppCheck();
}
void LoadingContrller::OnPrivacyRefused() { PrivacyModel::TryToShowPrivacy(); }

// ---- the bar

// Launch loads twice, to the login and to the hotel: both fill one bar.
void LoadingContrller::SetLoadingPrecentage(float progress) {
  float shown = progress;
  if (mNextSceneType == SceneType::Login) shown = progress * 0.75f;
  if (mNextSceneType == SceneType::Hotel) shown = 75 + progress * 0.25f;
  slider->Set(shown * 0.01f);
  loadingText->SetText(LoadingProgressText(shown));
}

void LoadingContrller::ShowTip() {
  lastUpdate = Time().unscaledTime;
  loadingTips->SetText(GameTextUtils::GetRandomTip());
}

void LoadingContrller::OnFrame(float) {
  if (Time().unscaledTime > lastUpdate + kTipSeconds) ShowTip();
  if (displayProgress >= toProgress) return;
  if (toProgress >= RES_PRELOAD_OVER) {
    Send(EventEnum::SPEED_UP_LOADING_ANIMATION, 400);
    displayProgress = 100;
  } else {
    float gap = toProgress - displayProgress;
    float least = toProgress > RES_DOWNLOAD_OVER ? 1 : gap < 0.5f ? 0.02f : 0.1f;
    displayProgress = std::min(100.0f, displayProgress + std::max(least, gap / 10));
  }
  SetLoadingPrecentage(displayProgress);
  ReportProgress();
}

void LoadingContrller::ReportProgress() {
  if (!collectBIEvent) return;
  if (displayProgress > 1 && std::exchange(bIEventLoadingStart, false)) HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_START);
  if (displayProgress >= 95) collectBIEvent = false;
  else if (std::fmod(displayProgress, 10.0f) < 1)
    HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_PROGRESS, Cat(displayProgress));
}

// ---- stages

Routine<> LoadingContrller::LoadConfig() {
  if (!std::exchange(SceneFsm::mInstance->ClientInited, true)) RunSteps(kFirstLoadSteps);
  toProgress = CONFIG_LOAD_OVER;
  RunSteps(kEachLoadSteps);
  co_await PreloadResources();
}

Routine<> LoadingContrller::PreloadResources() {
  toProgress = NEXT_SCENE_LOAD_OVER;
  co_await NextFrame();
  if (mNextSceneType == SceneType::Hotel) {
    ClientMgr& session = ClientMgr::Instance();
    session.CurLevelId = HotelMapModel::Instance().GetLatestLevelId();
    if (auto* map = Config::HotelConfigManager::Instance().MapConfigDic.Find(session.CurMapId()))
      LoadTemplate("UI/" + (*map)->MapFilePath);
    RoomManager::Instance->Init();
  }
  toProgress = RES_PRELOAD_OVER;
  while (displayProgress < toProgress) co_await FrameEnd();
  HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_FINISH);
  SceneFsm::mInstance->ChangeScene(mNextSceneType, parms);
}

void LoadingContrller::BackButtonCallback() {
  if (NoticeController::IsLockSystemBack() || mNextSceneType == SceneType::Login || std::exchange(ClickedBackButton, true)) return;
  AskToLeave([self = Weak<LoadingContrller>(this)] {
    if (self) self->ClickedBackButton = false;
  });
}

}  // namespace Vantrel
