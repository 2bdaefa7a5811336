// How long each download of the background has been running, in whole seconds of game time.
#pragma once

#include <string>
#include <unordered_map>

#include "game/framework/subsystem.h"

namespace Vantrel {

class DownloadRecorder : public GlobalSystem<DownloadRecorder> {
 public:
  void Start(const std::string& key);
  int End(const std::string& key);  // its time; the next one is 0
  int GetDownloadTime(const std::string& key) const;

 private:
  std::unordered_map<std::string, int> startTimes_;
};

}  // namespace Vantrel
