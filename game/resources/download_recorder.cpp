#include "game/resources/download_recorder.h"

#include "engine/base/clock.h"
#include "game/framework/game.h"

namespace Vantrel {

SUBSYSTEM(DownloadRecorder);

static int Now() { return static_cast<int>(Time().time); }

void DownloadRecorder::Start(const std::string& key) { startTimes_[key] = Now(); }

int DownloadRecorder::GetDownloadTime(const std::string& key) const {
  auto start = startTimes_.find(key);
  return start == startTimes_.end() ? 0 : Now() - start->second;
}

int DownloadRecorder::End(const std::string& key) {
  int seconds = GetDownloadTime(key);
  startTimes_.erase(key);
  return seconds;
}

}  // namespace Vantrel
