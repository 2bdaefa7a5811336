// The hotel cinema in the month of tools/month.
#include "tools/month/month.h"
#include "engine/base/clock.h"
#include "game/live/cinema/ads_task_manager.h"
#include "game/plugins/test_screens.h"

namespace Vantrel {

constexpr int kMostFilms = 20;
constexpr float kFilmSeconds = 5;  // until the next one is loaded

// All that the hotel cinema shows today, each as soon as the projector has rested.
static void WatchFilms() {
  const Answered watched = TheTestScreens().film.Instead([](bool, auto&, const auto& ended) { ended(true); });
  AdsTaskManager& cinema = AdsTaskManager::Instance();
  for (int tries = 0; !cinema.IsFinishALL() && tries < kMostFilms; ++tries) {
    cinema.Watch();
    Pass(kFilmSeconds);
    if (cinema.InCD()) Time().SetUtc(Time().UtcMillis() + cinema.CDNeedTime() * 1000);
  }
}

static const Evening kFilms("films", WatchFilms);

}  // namespace Vantrel
