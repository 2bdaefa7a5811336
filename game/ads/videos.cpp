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

static std::weak_ptr<bool> g_runs;  // nobody holds it once the video's service has forgotten about it

bool IsVideoShowing() {
  const auto running = g_runs.lock();
  return running && *running;
}

void ShowVideo(Place place, const Ended& ended) {
  if (IsVideoShowing()) return;
  auto running = std::make_shared<bool>(true);
  g_runs = running;
  TheVideos().show(place, [running, ended](bool success) {
    if (std::exchange(*running, false)) ended(success);
  });
}

}  // namespace Vantrel
