#include "game/ads/videos.h"

#include <memory>

#include "game/ads/ad_logic_manager.h"

namespace Vantrel {

using Place = RewardedVideoPositionEnum;
using Ended = std::function<void(bool success)>;

static void ShowByTheRules(Place place, const Ended& ended) {
  if (!AdLogicManager::Instance().TryShowRewardedVideo(place, [ended](bool success, auto&) { ended(success); })) ended(false);
}
Videos& TheVideos() {
  static Videos videos{
      .mayShow = Question<bool(Place)>([](Place place) { return AdLogicManager::Instance().ShouldShowRV(place, true); }),
      .show = Question<void(Place, Ended)>(ShowByTheRules)};
  return videos;
}

bool MayShowVideo(Place place) { return TheVideos().mayShow(place); }

void ShowVideo(Place place, const Ended& ended) {
  static std::weak_ptr<bool> runs;  // nobody holds it once the video's service has forgotten about it
  if (auto running = runs.lock(); running && *running) return;
  auto running = std::make_shared<bool>(true);
  runs = running;
  TheVideos().show(place, [running, ended](bool success) {
    if (std::exchange(*running, false)) ended(success);
  });
}

}  // namespace Vantrel
