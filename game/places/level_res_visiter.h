// What a hotel, a room or a small game has to load before it opens.
//
//   if (!LevelResVisiter::Instance->IsRoomResReady(501)) StartRoutine(DownloadUtils::DownloadRoomRes(*this, 501));
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/framework/subsystem.h"
#include "game/resources/version_manager.h"

namespace Vantrel {

struct FileInfo {
  std::string group, key, md5;  // key: its name in the version file
};

class LevelResVisiter : public GlobalSystem<LevelResVisiter> {
 public:
  // Nothing at all when a table or an atlas is missing: then the place can't be opened either.
  using Files = std::optional<std::vector<FileInfo>>;
  Files GetMapNeedDownloadRes(int mapId) const;  // with the rooms of the map
  Files GetRoomNeedDownloadRes(int roomId) const;
  Files GetCookingNeedDownloadRes(int mapId) const;

  bool IsMapResReady(int mapId) const { return IsReady(GetMapNeedDownloadRes(mapId)); }
  bool IsRoomResReady(int roomId) const { return IsReady(GetRoomNeedDownloadRes(roomId)); }
  bool IsCookingResReady(int mapId) const { return IsReady(GetCookingNeedDownloadRes(mapId)); }
  bool IsRoomExist(int roomId) const;  // false also for one that is still to come
  bool TryShowHomeLackRes(int roomId) const { return !IsRoomExist(roomId); }  // the player has to be told that it is missing

  static void TipDownLoadError();  // a notice: there is no network, or something went wrong
  static VersionManager::FilesByName GetConfigFilesExceptMap();

 private:
  static bool IsReady(const Files& files) { return files && files->empty(); }
};

}  // namespace Vantrel
