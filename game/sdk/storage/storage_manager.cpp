#include "game/sdk/storage/storage_manager.h"

#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/number.h"
#include "engine/platform/preferences.h"
#include "game/sdk/storage/records/common.h"
#include "game/sdk/storage/rijndael.h"

namespace Vantrel {
namespace {

constexpr char kData[] = "StorageData", kVersion[] = "StorageVersion", kAck[] = "RemoteStorageVersion",
               kSyn[] = "RemoteVersionLocal";
constexpr float kLongestRefresh = 64;

std::uint64_t ReadVersion(const char* key) {
  std::uint64_t version = 0;
  ReadNumber(Utils::ReadFromLocal(key, "0"), version);
  return version;
}

}  // namespace

void StorageManager::Init(std::vector<Root> roots) {
  if (Inited()) return;
  storageMap = std::move(roots);
  ReadFromLocal();
}

void* StorageManager::Find(const Type& type, Root (*make)()) {
  for (auto* roots : {&storageMap, &sideRoots_})
    for (const Root& root : *roots)
      if (root.type == &type) return root.record.get();
  Root& side = sideRoots_.emplace_back(make());
  std::string text = ValidUtf8(Utils::ReadFromLocal(type.name, "{}"));
  if (JsonResult read = ReadJson(type, side.record.get(), text); !read) {
    LogError("the stored ", type.name, ": ", read.error);
    side.record = side.makeNew();
  }
  savedSideRoots_.push_back(text);
  return side.record.get();
}

void StorageManager::ReadFromLocal() {
  if (ThePreferences().Has(kData) && !FromJson(Utils::ReadFromLocal(kData, ""))) {
    // The game starts afresh, and the server's copy wins after the login. The text is kept for whoever wants to mend it.
    LogError("the stored profile is damaged; it is kept as StorageData.damaged");
    ThePreferences().SetText("StorageData.damaged", ThePreferences().Text(kData));
    ThePreferences().Delete(kData);
    for (const char* key : {kVersion, kAck, kSyn}) ThePreferences().Delete(key);
  }
  profileChanges = {};
  profileChanges.LocalVersion = lastSavedLocalVersion = ReadVersion(kVersion);
  SetRemoteVersionACK(ReadVersion(kAck));
  SetRemoteVersionSYN(ReadVersion(kSyn));
}

void StorageManager::SetRemoteVersionACK(std::uint64_t version) {
  remoteAck_ = version;
  Utils::SaveToLocal(kAck, std::to_string(version));
}
void StorageManager::SetRemoteVersionSYN(std::uint64_t version) {
  remoteSyn_ = version;
  Utils::SaveToLocal(kSyn, std::to_string(version));
}

std::string StorageManager::ToJson() const {
  std::string out = "{";
  for (const Root& root : storageMap) {
    if (out.size() > 1) out += ',';
    out += Cat("\"", root.type->name, "\":");
    WriteJson(*root.type, root.record.get(), out);
  }
  return out + '}';
}

bool StorageManager::FromJson(const std::string& json) {
  // One damaged letter, as in the name that a device gives itself, must not cost the rest.
  auto profile = nlohmann::ordered_json::parse(ValidUtf8(json), nullptr, false);
  if (!profile.is_object()) return false;
  std::vector<std::string> texts;
  for (const Root& root : storageMap) {
    auto member = profile.find(root.type->name);
    texts.push_back(member == profile.end() || member->is_null() ? "" : member->dump());
    // Tried on a fresh record first: one that is half filled would be saved over a good one.
    if (!texts.back().empty())
      if (JsonResult read = ReadJson(*root.type, root.makeNew().get(), texts.back()); !read) {
        LogError("the profile's ", root.type->name, ": ", read.error);
        return false;
      }
  }
  for (std::size_t i = 0; i < texts.size(); ++i)
    if (!texts[i].empty()) ReadJson(*storageMap[i].type, storageMap[i].record.get(), texts[i]);
  return true;
}

void StorageManager::SaveToLocal() {
  if (Inited()) {
    std::uint64_t version = profileChanges.LocalVersion;
    GetStorage<StorageCommon>().SetUpdatedAt(static_cast<std::uint64_t>(Time().UtcMillis()));
    profileChanges.LocalVersion = version;  // a stamp is no change
  }
  Utils::SaveToLocal(kData, ToJson());
  Utils::SaveToLocal(kVersion, std::to_string(LocalVersion()));
  Utils::SaveToLocal(kAck, std::to_string(remoteAck_));
  Utils::SaveToLocal(kSyn, std::to_string(remoteSyn_));
  SaveSideRoots();
  lastSavedLocalVersion = LocalVersion();
}

void StorageManager::SaveSideRoots() {
  for (std::size_t i = 0; i < sideRoots_.size(); ++i) {
    std::string text;
    WriteJson(*sideRoots_[i].type, sideRoots_[i].record.get(), text);
    if (text == savedSideRoots_[i]) continue;
    Utils::SaveToLocal(sideRoots_[i].type->name, text);
    savedSideRoots_[i] = std::move(text);
  }
}

void StorageManager::Clear() {
  for (const Root& root : storageMap) ClearRecord(*root.type, root.record.get());
}

bool StorageManager::RunOnce(const std::function<void()>& callback) {
  if (ThePreferences().Has("RunOnce")) return false;
  callback();
  ThePreferences().SetText("RunOnce", "True");
  SaveToLocal();  // what was granted and the mark reach the disk together
  return true;
}

void StorageManager::ClearAll() {
  ThePreferences().DeleteAll();
  Clear();
  SetLocalVersion(0);
  SetRemoteVersionACK(0);
  SetRemoteVersionSYN(0);
  SaveToLocal();
}

void StorageManager::OnFrame(float deltaTime) {
  if (!Inited()) return;
  LocalTickTime += deltaTime;
  if (profileChanges.SyncForce || (LocalTickTime > LocalInterval && lastSavedLocalVersion < LocalVersion())) {
    LocalTickTime = 0;
    profileChanges.SyncForce = false;
    SaveToLocal();
  }
  if (upload) upload(deltaTime);
  refreshTick += deltaTime;
  if (refreshTick > refreshInterval) {
    refreshTick = 0;
    if (refreshInterval < kLongestRefresh) refreshInterval *= 2;
    if (refreshCommon) refreshCommon();
  }
}

void StorageManager::OnPause(bool paused) {
  if (paused) OnQuit();
}
void StorageManager::OnQuit() {
  if (Inited() && lastSavedLocalVersion != LocalVersion()) SaveToLocal();
  ThePreferences().Flush();
}

}  // namespace Vantrel
