// Knows which files of the live events are on the device. ActivityModel, the model of the live events, derives from this class:
// it fills the lists from the server's response and downloads the missing files.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Vantrel {
using namespace engine;

// The server names files like "hall_tex_main_7_0a1b.ab". This is the file "hall/tex/main.ab" in version 7, with the MD5 0a1b.
struct LiveEventFile {
  explicit LiveEventFile(std::string_view serverName);
  std::string MarkerName() const { return fileName + "." + version; }  // an empty file that marks this version as downloaded
  std::string fileName, version, md5;                                  // fileName: "" if the server's name has another form
};

class ActivityResHotUpdate {
 public:
  ActivityResHotUpdate();
  virtual ~ActivityResHotUpdate();
  ActivityResHotUpdate(const ActivityResHotUpdate&) = delete;

  // `file` is the server's name of a file, and `activity` the id of a live event.
  bool IsFileNeedDownload(const std::string& file) const;
  void DownLoadPost(const std::string& file) const;                       // records the download: call it afterwards
  bool IsActivityDownloadAllRes(const std::string& activity) const;       // checks the device's files
  void CheckActivityResState();                                           // checks the files of all live events
  static void CheckAll();                                                 // does so for all objects of this class
  bool IsActivityResourcesDownloaded(const std::string& activity) const;  // the result of the last check

 protected:
  OrderedMap<std::string, std::vector<std::string>> activityFiles_;  // the server's names, by live event
  OrderedMap<std::string, bool> activityDownloaded_;                 // the results of the last check, by live event
};

}  // namespace Vantrel
