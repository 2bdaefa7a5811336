#include "game/ads/videos.h"

#include <memory>

namespace Vantrel {

Videos& TheVideos() {
  static Videos videos;
  return videos;
}

bool MayShowVideo(RewardedVideoPositionEnum place) { return TheVideos().mayShow(place); }

void ShowVideo(RewardedVideoPositionEnum place, const std::function<void(bool success)>& ended) {
  static std::weak_ptr<bool> runs;  // nobody holds it once the video's service has forgotten about it
  if (auto running = runs.lock(); running && *running) return;
  auto running = std::make_shared<bool>(true);
  runs = running;
  TheVideos().show(place, [running, ended](bool success) {
    if (std::exchange(*running, false)) ended(success);
  });
}

}  // namespace Vantrel
