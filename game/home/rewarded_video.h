// Videos that are paid with furniture. Advertisements set their part when they are there; until then no video may show.
#pragma once

#include <functional>

namespace Vantrel {

struct RewardedVideos {
  static constexpr int kRoomItemGet = 7;  // the place in the game, as reports call it
  std::function<bool(int place)> shouldShow = [](int) { return false; };
  // False: none starts, and nobody is called.
  std::function<bool(int place, std::function<void(bool watched)> done)> tryShow = [](int, const auto&) { return false; };
};
inline RewardedVideos rewardedVideos;

}  // namespace Vantrel
