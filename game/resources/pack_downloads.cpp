#include "game/resources/pack_downloads.h"

#include "game/resources/dynamic_download_manager.h"
#include "game/resources/version_manager.h"

namespace Vantrel {

PackDownloads::PackDownloads(const DownloadManager::FilesByName& files) {
  state_->leftCount = files.size();
  for (const auto& [name, md5] : files) {
    files_.push_back(DownloadManager::Instance().DownloadInSeconds(name, md5, [state = state_](const DownloadInfo& file) {
      --state->leftCount;
      VersionManager& versions = VersionManager::Instance();
      if (file.result == DownloadResult::Success) return versions.RefreshRemoteToLocal({file.fileName});
      state->hasFailed = true;
      versions.ExpireRemoteVersion();
    }));
  }
}

float PackDownloads::Progress() const { return DynamicDownloadManager::GetProgress(files_); }

void AddCommonPacks(DownloadManager::FilesByName& files) {
  for (GroupEnum group : {GroupEnum::Common, GroupEnum::Config})
    for (const auto& [name, md5] : VersionManager::Instance().GetUpdateFilesDict(AssetBundleEnum::Name(group))) files[name] = md5;
}

}  // namespace Vantrel
