// Shows the event's window in the gallery.
#include "game/live/common/test_offer.h"
#include "game/live/lantern_night/lantern_night.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;

static const Sample kNight("LanternNight/LanternNight", [] {
  static LanternNight night;
  static TestOffer offer("lantern_night");
  offer.Begin("gallery");
  UIManager::Instance().Open<LanternNightController>();
});
