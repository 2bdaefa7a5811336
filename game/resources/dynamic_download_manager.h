// Downloads the packs of hotels when the player needs them. "Map" in these names means a hotel.
//
//   auto map = DynamicDownloadManager::Instance().GetMapInfo(12);
//   if (map->state == DownloadState::NeedDownload) DynamicDownloadManager::Instance().DownloadMap(12);
//
// The event DYNAMIC_DOWNLOAD_REFRESH_EVENT reports the progress in each frame (resource_events.h).
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/resources/download_manager.h"
#include "game/resources/file_path_tools.h"

namespace Vantrel {

enum class DownloadState : int { NeedDownload, Downloading, Downloaded };

struct ResBundleInfo {  // the packs that one hotel needs
  GroupEnum groupEnum = GroupEnum::Map;
  int id = 0;  // the hotel's
  DownloadState state = DownloadState::Downloaded;
  float progress = 0;             // 0 .. 1
  std::vector<std::string> list;  // the packs' names
};
using ResBundle = std::shared_ptr<ResBundleInfo>;

class DynamicDownloadManager : public Manager<DynamicDownloadManager> {
 public:
  static const std::vector<std::string> MAP_RES_TEMPLATES;  // names of a hotel's packs, with {0} for its id

  ResBundle GetMapInfo(int mapId) { return GetResBundleInfo(GroupEnum::Map, mapId, MAP_RES_TEMPLATES); }
  bool HasPacks(int mapId) const;  // whether the hotel's packs are on the device, even if outdated
  void DownloadMap(int mapId) { Download(GetMapInfo(mapId)); }
  // Returns the same object for the same group and id, so the caller can keep it and watch its state.
  ResBundle GetResBundleInfo(GroupEnum group, int id, const std::vector<std::string>& templates);
  void Download(const ResBundle& info);                                   // no effect unless the state is NeedDownload
  void RefreshState(ResBundleInfo& info) const;                           // sets the state from the version files
  static float GetProgress(const std::vector<Vantrel::Download>& files);  // the average; 0 .. 1

 private:
  Routine<> DownloadRes(ResBundle info);
  std::map<std::pair<GroupEnum, int>, ResBundle> bundles_;
};

}  // namespace Vantrel
