// The version manager where the app is new on the device, newer than its packs, or without a network.
#include <cerrno>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "game/resources/asset_config.h"
#include "game/resources/download_manager.h"
#include "game/resources/file_path_tools.h"
#include "game/resources/version_files.h"
#include "game/resources/version_manager.h"
#include "game/sdk/base/utils.h"

namespace Vantrel {

constexpr char kExported[] = "InInitialPacketExported";  // the UniqueID of the app whose packs were all copied
constexpr double kProtected = 900, kDue = -86400;        // times of a last check that is good for a day, and of none

// ---- modes

void VersionManager::StartProtectAndMergeDownloadedVersions(const std::shared_ptr<VersionInfo>& downloadedVersionFile) {
  lastCheckAppVersionTime = lastDownloadRemoteVersionTime = kProtected;
  localVersionFile = AppVersionFile();
  remoteVersionFile = AppVersionFile();
  if (downloadedVersionFile) {
    for (const auto& [groupName, downloaded] : downloadedVersionFile->ResGroups) {
      auto local = localVersionFile->GetVersionItemInfo(groupName);
      if (!local) {
        LogInfo("StartProtectAndMergeDownloadedVersions ResGroups ", groupName);
        localVersionFile->Add(groupName, downloaded);
        remoteVersionFile->Add(groupName, downloaded);
        continue;
      }
      for (const auto& [name, info] : downloaded->AssetBundles) {
        if (local->AssetBundles.Has(name)) continue;
        LogInfo("StartProtectAndMergeDownloadedVersions AssetBundles ", name);
        local->Add(name, info);
        remoteVersionFile->GetVersionItemInfo(groupName)->Add(name, info);
      }
    }
  }
  SaveVersionFile();
  ProtectMode = true;
}

void VersionManager::EndProtect() {
  lastCheckAppVersionTime = lastDownloadRemoteVersionTime = kDue;
  OfflineMode = ProtectMode = false;
}

void VersionManager::StartOfflineMode() {
  OfflineMode = true;
  StartRoutine(ShouldQuiteOffline());
}

Routine<> VersionManager::ShouldQuiteOffline() {
  co_await Seconds(10);
  while (NetworkState() == Network::None) co_await Seconds(1);
  OfflineMode = false;
}

// ---- the app's packs

namespace {

// By the names of the packs that the app brings along.
std::vector<std::string> InitialPacks() {
  std::vector<std::string> names;
  for (const BundleGroup& group : AssetConfigController::Instance().Groups)
    for (bool inside : {true, false})
      for (const std::string& path : group.GetInInitialPacketPaths(inside)) names.push_back(path + ".ab");
  return names;
}

// One that a later download has replaced is newer than the app's. At each start the sizes tell enough, since a pack takes its
// place only when it is whole; over an older app's packs their digests do.
bool IsExported(const std::string& pack, const VersionInfo& app, const VersionInfo& stored, bool thorough) {
  const AssetBundleInfo *mine = app.Find(pack), *its = stored.Find(pack);
  if (mine && its && Trim(mine->HashString) != Trim(its->HashString)) return FilePathTools::IsFileExists(pack);
  if (thorough) return mine && AssetUtils::BuildFileMd5(FilePathTools::GetBundleLoadPath(pack)) == mine->Md5;
  return FilePathTools::Downloads().Size(pack) == Folder(FilePathTools::streamingAssetsPath_Platform).Size(pack);
}

struct Export {
  bool complete = false, failed = false, diskFull = false;
};

}  // namespace

bool VersionManager::IsFirstInstall() const { return !FilePathTools::IsFileExists(versionFileName); }

bool VersionManager::IsNeedPatchVersionAfterOverLayInstall() const {
  if (!AssetConfigController::Instance().UseAssetBundle) return false;
  auto stored = StoredVersionFile(), app = AppVersionFile();
  if (!stored || stored->UniqueID != app->UniqueID || ThePreferences().Text(kExported) != app->UniqueID) return true;
  for (const std::string& pack : InitialPacks())
    if (!IsExported(pack, *app, *stored, false)) return true;
  return false;
}

Routine<> VersionManager::PatchVersionAfterOverLayInstall() {
  const bool first = IsFirstInstall();
  auto stored = StoredVersionFile(), app = AppVersionFile();
  Folder folder = FilePathTools::Downloads();
  if (first) {
    LogInfo("PatchVersionAfterOverLayInstall SaveInitialVersionFileToDownloadPath");
  } else if (!stored || stored->UniqueID.empty()) {
    folder.Empty();  // nobody knows what these packs are
  } else if (stored->UniqueID != app->UniqueID) {
    for (const auto& [groupName, old] : stored->ResGroups) {
      auto group = app->GetVersionItemInfo(groupName);
      if (!group) continue;
      for (const auto& [pack, info] : old->AssetBundles) {
        AssetBundleInfo* now = group->AssetBundles.Find(pack);
        if (!now || !folder.Has(pack)) continue;
        const bool same = info.HashString == now->HashString;
        if (same) now->State = static_cast<int>(AssetState::ExistInDownLoad);
        else folder.Delete(pack);
        LogInfo(Format(
            same ? "PatchVersionAfterOverLayInstall sync : {0} group : {1}"
                 : "PatchVersionAfterOverLayInstall delete : {0} group : {1} ,because ExistInDownLoad with different HashString",
            pack, groupName));
      }
    }
  }
  // The file of the same app stays: it knows the packs that were downloaded since.
  if (!stored || stored->UniqueID != app->UniqueID) StoreVersionFile(*app);
  co_await CheckInInitialPacketExport(true);
}

Routine<> VersionManager::CheckInInitialPacketExport(bool forceExport) {
  auto app = AppVersionFile(), stored = StoredVersionFile();
  if (!forceExport && ThePreferences().Text(kExported) == app->UniqueID) co_return;
  if (!stored) stored = app;
  FilesByName missing;
  for (const std::string& pack : InitialPacks()) {
    if (IsExported(pack, *app, *stored, true)) continue;
    const AssetBundleInfo* info = app->Find(pack);
    missing[pack] = info ? info->Md5 : "";
  }
  auto copy = std::make_shared<Export>();  // it goes on when this routine is stopped
  DownloadManager::Instance().CopyBundleToDownloadFolder(
      FilePathTools::streamingAssetsPath_Platform, FilePathTools::persistentDataPath_Platform, missing,
      [=] { copy->complete = true; },
      [=](const std::string&, int error) {
        copy->failed = true;
        if (Utils::IsDiskFull(error) && !std::exchange(copy->diskFull, true)) ShowStorageFull();
      },
      false);
  co_await Until([=] { return copy->complete; });

  // A lost pack that a download had replaced is the app's again, and so will be updated again.
  bool changed = false;
  for (const auto& [groupName, group] : app->ResGroups)
    for (const auto& [pack, info] : group->AssetBundles)
      if (auto old = stored->GetVersionItemInfo(groupName);
          old && missing.Has(pack) && old->AssetBundles.Has(pack) && old->AssetBundles.At(pack).HashString != info.HashString)
        old->Refresh(pack, AssetBundleInfo(info)), changed = true;
  if (changed) StoreVersionFile(*stored);
  if (!copy->failed) ThePreferences().SetText(kExported, app->UniqueID);
}

}  // namespace Vantrel
