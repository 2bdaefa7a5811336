// Which files of the live events are on the device. The model of the live events derives from this; it fills the lists from the
// server's answer and downloads what is missing.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Vantrel {
using namespace engine;

// "hall_tex_main_7_0a1b.ab" is the file "hall/tex/main.ab" in its version 7 with the MD5 0a1b.
struct LiveEventFile {
  explicit LiveEventFile(std::string_view name);
  std::string Marker() const { return fileName + "." + tag; }  // an empty file beside it says that this version is there
  std::string fileName, tag, md5;
};

class ActivityResHotUpdate {
 public:
  ActivityResHotUpdate();
  virtual ~ActivityResHotUpdate();
  ActivityResHotUpdate(const ActivityResHotUpdate&) = delete;

  bool IsFileNeedDownload(const std::string& file) const;
  void DownLoadPost(const std::string& file) const;  // it was downloaded
  bool IsActivityDownloadAllRes(const std::string& activity) const;
  void CheckActivityResState();                                           // of all events
  static void CheckAll();                                                 // after a burst of downloads
  bool IsActivityResourcesDownloaded(const std::string& activity) const;  // at the last check

 protected:
  OrderedMap<std::string, std::vector<std::string>> activityFiles_;  // files by event
  OrderedMap<std::string, bool> activityDownloaded_;
};

}  // namespace Vantrel
