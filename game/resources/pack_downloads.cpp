#include "game/resources/pack_downloads.h"

#include "game/resources/dynamic_download_manager.h"
#include "game/resources/version_manager.h"

namespace Vantrel {

PackDownloads::PackDownloads(const DownloadManager::FilesByName& files) {
  state_->leftCount = files.size();
  for (const auto& [name, md5] : files) {
    files_.push_back(DownloadManager::Instance().DownloadInSeconds(name, md5, [state = state_](const DownloadInfo& file) {
      --state->leftCount;
      if (file.result == DownloadResult::Success) VersionManager::Instance().RefreshRemoteToLocal({file.fileName});
      else state->hasFailed = true;
    }));
  }
}

float PackDownloads::Progress() const { return DynamicDownloadManager::GetProgress(files_); }

}  // namespace Vantrel
