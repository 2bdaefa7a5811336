// What the progress of the hotels asks of libraries above it. Each sets its own part when it starts; until then the answer is the
// safe one.
#pragma once

#include <functional>
#include <string>

namespace Vantrel {

struct WorldNeighbours {
  std::function<bool(int mapId)> openMapFinished = [](int) { return false; };  // false: it can't open
  std::function<bool()> mayOpenDelivery = [] { return false; };  // no other window and no guide is in the way
  std::function<bool()> openDelivery = [] { return false; };     // the window of what has come; false: it can't open
  // The window of the facilities, at that one; also with a hand at its button.
  std::function<bool(int facilityId, bool pointsAtButton)> openUpgrade = [](int, bool) { return false; };
  std::function<bool()> isPermanentCardActive = [] { return false; };  // then deliveries take no time
  std::function<void(int itemId, std::function<void()> done)> openOutfitObtained = [](int, const std::function<void()>& done) {
    if (done) done();
  };
  std::function<bool(int origin)> isOutfitEventOpen = [](int) { return false; };
  std::function<void(int origin)> openOutfitEvent = [](int) {};
};
inline WorldNeighbours worldNeighbours;

}  // namespace Vantrel
