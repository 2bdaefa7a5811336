#include "game/app/sdk_events_handler.h"

#include "engine/base/log.h"
#include "game/app/choose_progress.h"
#include "game/bi/hotel_bi.h"
#include "game/framework/notices.h"
#include "game/framework/scene_fsm.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

void SDKEventsHandler::OnCreate() {
  EventManager& events = EventManager::Instance();
  events.Subscribe<ProfileConflictEvent>({this, &SDKEventsHandler::OnProfileConflict});
  events.Subscribe<ProfileReplacedEvent>({this, &SDKEventsHandler::OnProfileReplaced});
}

void SDKEventsHandler::OnDestroy() {
  EventManager& events = EventManager::Instance();
  events.Unsubscribe<ProfileConflictEvent>({this, &SDKEventsHandler::OnProfileConflict});
  events.Unsubscribe<ProfileReplacedEvent>({this, &SDKEventsHandler::OnProfileReplaced});
}

void SDKEventsHandler::OnProfileConflict(const ProfileConflictEvent& event) {
  StorageManager& storage = StorageManager::Instance();
  const int maxLevel = storage.GetStorage<StorageHotel>().MaxLevel();
  const bool inited = SceneFsm::Instance->ClientInited;
  LogWarning("the profile and the server's differ; client inited: ", inited, ", highest level: ", maxLevel);
  if (maxLevel == 0) storage.ResolveProfileConflict(*event.ServerProfile, true);  // nothing to lose here
  else if (inited) UIManager::Instance().Open<ChooseProgressController>(event.ServerProfile);
}

// All that was made of the old profile is made anew on the way from the login.
static void LoadAgain() {
  SceneFsm::Instance->ClientInited = false;
  LocalizationManager::Instance().MatchLanguage();
  SceneFsm::Instance->ChangeScene(SceneType::Loading, {SceneType::Login});
}

void SDKEventsHandler::OnProfileReplaced(const ProfileReplacedEvent& event) {
  LogInfo("profile replaced by server");
  HotelBI::SendGameEvent(Protocol::BiEventBrightvale::GAME_EVENT_CHOOSE_PROFILE_FORCE);
  if (SceneFsm::Instance->GetCurrSceneType() == SceneType::Login) {
    SceneFsm::Instance->ClientInited = false;  // the hotel comes next anyway
    return;
  }
  if (event.clear) return LoadAgain();
  OpenCommonConfirmWindow(
      {.DescString = LocalizationManager::Instance().GetLocalizedString("&key.UI_profile_force_use_server_profile_desc"),
       .OKCallback = LoadAgain,
       .HasCloseButton = false,
       .IsLockSystemBack = true,
       .IsHighSortingOrder = true});
}

}  // namespace Vantrel
