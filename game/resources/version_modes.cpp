// The version manager where the app is new on the device, newer than its packs, or without a network.
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "game/resources/asset_config.h"
#include "game/resources/download_manager.h"
#include "game/resources/file_path_tools.h"
#include "game/resources/resources_manager.h"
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
        LogInfo("takes over the group ", groupName, " of the downloaded packs");
        localVersionFile->Add(groupName, downloaded);
        remoteVersionFile->Add(groupName, downloaded);
        continue;
      }
      for (const auto& [name, info] : downloaded->AssetBundles) {
        if (local->AssetBundles.Has(name)) continue;
        LogInfo("takes over the downloaded pack ", name);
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
  if (remoteVersionFile && !ProtectMode) {
    remoteVersionFile = localVersionFile->Clone();
    lastDownloadRemoteVersionTime = kDue;  // with a network again, the newest is fetched
  }
  offline_.Stop();
  offline_ = StartRoutine(ShouldQuitOffline());
}

Routine<> VersionManager::ShouldQuitOffline() {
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
  auto stored = LoadVersionFileInDownloadPath(), app = AppVersionFile();
  if (!stored || stored->UniqueID != app->UniqueID || ThePreferences().Text(kExported) != app->UniqueID) return true;
  for (const std::string& pack : InitialPacks())
    if (!IsExported(pack, *app, *stored, false)) return true;
  return false;
}

static void DeletePack(const std::string& pack) {
  FilePathTools::Downloads().Delete(pack);
  ResourcesManager::Instance().ForgetPack(pack);  // the loading may show something of it
}

// The app's version file takes the place of an older app's, and tells which of that one's packs are still good.
static void PatchVersionFile(const VersionInfo& old, VersionInfo& app) {
  for (const auto& [groupName, oldGroup] : old.ResGroups) {
    auto group = app.GetVersionItemInfo(groupName);
    if (!group) continue;
    for (const auto& [pack, info] : oldGroup->AssetBundles) {
      AssetBundleInfo* now = group->AssetBundles.Find(pack);
      if (!now || !FilePathTools::IsFileExists(pack)) continue;
      if (info.HashString == now->HashString) {
        now->State = static_cast<int>(AssetState::ExistInDownLoad);
        LogInfo("the pack ", pack, " of the older app is still good");
      } else {
        DeletePack(pack);
        LogInfo("deletes ", pack, ": the app has another one");
      }
    }
  }
  VersionManager::CreateFile(app);
}

Routine<> VersionManager::PatchVersionAfterOverLayInstall() {
  const bool first = IsFirstInstall();
  auto stored = LoadVersionFileInDownloadPath(), app = AppVersionFile();
  if (first) {
    LogInfo("the first start of this app");
    SaveInitialVersionFileToDownloadPath();
  } else if (!stored || stored->UniqueID.empty()) {  // nobody knows what these packs are
    for (const FileEntry& file : FilePathTools::Downloads().List()) DeletePack(file.name);
    SaveInitialVersionFileToDownloadPath();
  } else if (stored->UniqueID != app->UniqueID) {
    PatchVersionFile(*stored, *app);
  }  // the file of the same app stays: it knows the packs that were downloaded since
  co_await CheckInInitialPacketExport(true);
}

Routine<> VersionManager::CheckInInitialPacketExport(bool forceExport) {
  auto app = AppVersionFile(), stored = LoadVersionFileInDownloadPath();
  if (!forceExport && ThePreferences().Text(kExported) == app->UniqueID) co_return;
  if (!stored) stored = app;
  FilesByName missing;
  for (const std::string& pack : InitialPacks()) {
    if (IsExported(pack, *app, *stored, true)) continue;
    const AssetBundleInfo* info = app->Find(pack);
    missing[pack] = info ? info->Md5 : "";
  }
  // A lost pack that a download had replaced is the app's again, and so will be updated again.
  for (const auto& [groupName, group] : stored->ResGroups)
    for (auto& [pack, info] : group->AssetBundles)
      if (const AssetBundleInfo* mine = app->Find(pack); mine && missing.Has(pack)) info = *mine;
  if (!missing.empty()) CreateFile(*stored);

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
  if (copy->diskFull)  // the profile needs the space more, and the app's own packs serve as well
    for (const auto& [pack, md5] : missing) DeletePack(pack);
  if (!copy->failed) ThePreferences().SetText(kExported, app->UniqueID);
}

}  // namespace Vantrel
