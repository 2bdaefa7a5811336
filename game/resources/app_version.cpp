// The version manager's question to the game server: may this app still play?
#include "engine/base/clock.h"
#include "engine/base/json_tree.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/platform/preferences.h"
#include "engine/scene/tween.h"
#include "game/bi/bi_manager.h"
#include "game/protocol/bi.pb.h"
#include "game/resources/version_manager.h"
#include "game/sdk/device/native_bridge.h"

namespace Vantrel {

using Bi = Protocol::BiEventCommon;
using Json = nlohmann::json;

constexpr double kVersionCheckSeconds = 86400;
constexpr char kWait[] = "CheckAppVersionWaitTime";  // seconds that the next check grants the server

void VersionManager::CheckAppVersion(std::function<void(AppUpdateResult)> callback, float nextWaitTimeWhenForce) {
  bool recent = lastCheckAppVersionTime > 0 && Time().time - lastCheckAppVersionTime < kVersionCheckSeconds;
  if (OfflineMode || recent) {
    if (callback) callback(versionStatus);
    return;
  }
  lastCheckAppVersionTime = Time().time;
  BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_START);
  auto answer = [waiting = std::make_shared<std::function<void(AppUpdateResult)>>(std::move(callback))](AppUpdateResult result) {
    if (auto call = std::exchange(*waiting, nullptr)) call(result);  // the first of answer, error and end of the wait
  };
  auto onResponse = [self = Weak<VersionManager>(this), answer, nextWaitTimeWhenForce](const std::string& json) {
    // What can't be read leaves the answer to the end of the wait.
    if (self && Guarded("the lowest app version", [&] { self->OnAppVersion(json, nextWaitTimeWhenForce); }))
      answer(self->versionStatus);
  };
  auto onError = [self = Weak<VersionManager>(this), answer](const std::string& code, const std::string& message) {
    if (!self) return;
    self->versionStatus = AppUpdateResult::Newest;
    BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_FAILURE, {code, message});
    answer(self->versionStatus);
  };
  askConfig("minSupportAppVer", onResponse, onError);
  Delay(this, ThePreferences().Float(kWait), [=, this] { answer(versionStatus); });
}

// Numbers, flags and objects come as such or as texts. Throws when `object` is none.
static std::string TextOf(const std::string& object, const char* key) {
  auto fields = ParseTree<Json>(object).get<Json::object_t>();
  auto value = fields.find(key);
  if (value == fields.end()) return {};
  return value->second.is_string() ? value->second.get<std::string>() : value->second.dump();
}

void VersionManager::OnAppVersion(const std::string& json, float nextWaitTimeWhenForce) {
  const std::string lowest = TextOf(json, "google"), forced = TextOf(json, "force");
  int code = 0;
  ReadNumber(lowest, code);
  bool force = !forced.empty() && Lower(TextOf(forced, "google")) == "true";

  if (VantrelNativeBridge::GetVersionCode() >= code) versionStatus = AppUpdateResult::Newest;
  else versionStatus = force ? AppUpdateResult::Force : AppUpdateResult::Suggested;
  EventManager::Instance()
      .Trigger<CheckUpdateEvent>()
      .Data(CheckUpdateEvent::CHECK_UPDATE_EVENT_TYPE_FINISH, versionStatus)
      .Trigger();
  BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_CHECK_UPDATE_SUCCESS, {std::string(NameOf(versionStatus))});
  ThePreferences().SetFloat(kWait, versionStatus == AppUpdateResult::Force ? nextWaitTimeWhenForce : 0);
}

}  // namespace Vantrel
