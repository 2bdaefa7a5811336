#include "game/app/loading_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/platform/app.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "game/app/loading_view.h"
#include "game/app/start_steps.h"
#include "game/bi/hotel_bi.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/event_names.h"
#include "game/framework/game.h"
#include "game/home/room_manager.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"
#include "game/resources/resource_events.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/sdk/device/privacy_model.h"
#include "game/session/client_mgr.h"
#include "game/session/start_place.h"
#include "game/text/locale_config_manager.h"
#include "game/ui/windows/notice_controller.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"
#include "game/world/hotel_map_model.h"

namespace Vantrel {

using GameEvent = Protocol::BiEventBrightvale;

constexpr double kTipSeconds = 5;

void LoadingController::SetThroughParm(Arguments arguments) {
  params_ = std::move(arguments);
  nextScene_ = std::any_cast<SceneType>(params_.at(0));
}

void LoadingController::OnCreate() {
  listeners_.Add(EventEnum::DOWNLOAD_ERROR, {this, &LoadingController::OnDownloadError});
  listeners_.Add(EventEnum::GDPR_ACCEPTED, {this, &LoadingController::OnPrivacyAccepted});
  listeners_.Add(EventEnum::GDPR_REFUSED, {this, &LoadingController::OnPrivacyRefused});
  EventManager::Instance().Subscribe<DownloadFileEvent>({this, &LoadingController::OnFile});
}

void LoadingController::OnDestroy() {
  listeners_.RemoveAll();
  EventManager::Instance().Unsubscribe<DownloadFileEvent>({this, &LoadingController::OnFile});
}

void LoadingController::OnFirstFrame() {
  AudioManager::ChangeBGM("bg_title");
  Ref<Node> bar = UIRoot::Instance().mUILoading->Find("Slider");
  slider_ = bar->Get<Slider>();
  text_ = bar->Find<Label>("progressinfo");
  tip_ = bar->Find<Label>("loadingtips/Text");
  if (NetworkState() == Network::None) VersionManager::Instance().StartOfflineMode();
  LocaleConfigManager::Instance().LoadBakLocale();
  SetLoadingPercentage(0);
  ShowTip();
  if (!PrivacyModel::ShouldShowPrivacy()) FirstRunAppCheck();
  else if (TheStartPlace().level || TheStartPlace().room || !RunningOptions().commands.empty())
    OnPrivacyAccepted();  // a developer, often with nobody there to tap
  else PrivacyModel::TryToShowPrivacy();
}

void LoadingController::OnPrivacyAccepted() {
  PrivacyModel::SetPrivacyAgreed(true);
  FirstRunAppCheck();
}
void LoadingController::OnPrivacyRefused() { PrivacyModel::TryToShowPrivacy(); }

// ---- the bar

// Launch loads twice, to the login and to the hotel: both fill one bar.
void LoadingController::SetLoadingPercentage(float progress) {
  float shown = progress;
  if (nextScene_ == SceneType::Login) shown = progress * 0.75f;
  if (nextScene_ == SceneType::Hotel) shown = 75 + progress * 0.25f;
  slider_->Set(shown * 0.01f);
  text_->SetText(LoadingProgressText(shown));
}

void LoadingController::ShowTip() {
  tipShown_ = Time().unscaledTime;
  tip_->SetText(GameTextUtils::GetRandomTip());
}

// Whatever is asked meanwhile stands before the bare picture.
void LoadingController::ClearTheStage() const {
  const bool isAsked =
      UIManager::Instance().IsOpen<NoticeController>() || UIManager::Instance().IsWindowOpen("Common/PrivacyPolicy");
  for (const char* part : {"logo", "Slider"}) UIRoot::Instance().mUILoading->Find(part)->SetActive(!isAsked);
}

void LoadingController::OnFrame(float) {
  ClearTheStage();
  if (Time().unscaledTime > tipShown_ + kTipSeconds) ShowTip();
  if (shownProgress_ >= toProgress_) return;
  if (toProgress_ >= kResPreloadOver) {
    Send(EventEnum::SPEED_UP_LOADING_ANIMATION, 400);
    shownProgress_ = 100;
  } else {
    float gap = toProgress_ - shownProgress_;
    float least = toProgress_ > kResDownloadOver ? 1 : gap < 0.5f ? 0.02f : 0.1f;
    shownProgress_ = std::min(100.0f, shownProgress_ + std::max(least, gap / 10));
  }
  SetLoadingPercentage(shownProgress_);
  ReportProgress();
}

void LoadingController::ReportProgress() {
  const Ref<SceneFsm> scenes = SceneFsm::Instance.Lock();
  if (!scenes->ReportsLoading) return;
  if (shownProgress_ > 1 && std::exchange(scenes->ReportsLoadingStart, false))
    HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_START);
  if (shownProgress_ >= 95) scenes->ReportsLoading = false;
  else if (std::fmod(shownProgress_, 10.0f) < 1)
    HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_PROGRESS, Cat(shownProgress_));
}

// ---- stages

Routine<> LoadingController::LoadConfig() {
  if (!std::exchange(SceneFsm::Instance->ClientInited, true)) {
    Main::game()->features.End();  // they are made of the profile and tables that were there
    RunSteps(kFirstLoadSteps);
  }
  toProgress_ = kConfigLoadOver;
  co_await PreloadResources();
}

Routine<> LoadingController::PreloadResources() {
  toProgress_ = kNextSceneLoadOver;
  co_await NextFrame();
  if (nextScene_ == SceneType::Hotel) {
    ClientMgr& session = ClientMgr::Instance();
    session.CurLevelId = HotelMapModel::Instance().GetLatestLevelByMap(hotel_);
    if (auto* map = Config::HotelConfigManager::Instance().MapConfigDic.Find(session.CurMapId()))
      LoadTemplate("UI/" + (*map)->MapFilePath);
    if (!CanOfflineEnterNextScene()) {  // a pack was damaged, and is gone
      LoadAgain(VersionManager::Instance().OfflineMode);
      co_return;
    }
    RoomManager::Instance->Init();
  }
  toProgress_ = kResPreloadOver;
  while (shownProgress_ < toProgress_) co_await FrameEnd();
  HotelBI::SendGameEvent(GameEvent::GAME_EVENT_LOADING_FINISH);
  SceneFsm::Instance->ChangeScene(nextScene_, params_);
}

}  // namespace Vantrel
