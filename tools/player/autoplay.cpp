#include "tools/player/autoplay.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>
#include <stdexcept>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "game/guide/follow.h"
#include "game/level/hotel.h"
#include "game/level/level_events.h"
#include "game/level/scene/level_window.h"
#include "game/level/session/level_session.h"
#include "game/session/client_mgr.h"
#include "tools/player/newcomer.h"

namespace Vantrel {
namespace {

constexpr int kEnough = 3;                            // levels, when nobody looks on
constexpr int kSmaller = 4, kStations = 6, kGap = 6;  // of the strip

void Save(const Pixels& pixels, const std::string& file) {
  const std::string png = WritePng(pixels);
  if (!std::ofstream(file, std::ios::binary).write(png.data(), static_cast<std::streamsize>(png.size())).flush())
    throw std::runtime_error(Cat("can't write ", file));
}

Pixels StripOf(const std::vector<Pixels>& pictures) {
  const int width = pictures[0].width, height = pictures[0].height;
  Pixels strip{static_cast<int>(pictures.size()) * (width + kGap) - kGap, height, {}};
  strip.rgba.assign(static_cast<std::size_t>(strip.width) * strip.height * 4, 255);
  for (std::size_t p = 0; p < pictures.size(); ++p)
    for (int y = 0; y < height; ++y)
      std::copy_n(pictures[p].rgba.begin() + std::ptrdiff_t{4} * y * width, 4 * width,
                  strip.rgba.begin() + std::ptrdiff_t{4} * (y * strip.width + static_cast<int>(p) * (width + kGap)));
  return strip;
}

// The hotel at its busiest, and the way there: FILE.png and FILE-way.png.
class Album {
 public:
  explicit Album(std::string file) : file_(std::move(file)) {}

  void LookAtHotel() {
    const auto& map = TheHotel().map;
    if (file_.empty() || !ClientMgr::Instance().IsInTheGame || !map || map->AllGuestsInMap.size() <= most_) return;
    most_ = map->AllGuestsInMap.size();
    busiest_ = TakePicture();
  }

  // The first of each kind: a level, but not each level.
  void See(const std::string& what) {
    const bool isGuide = static_cast<bool>(ShownVeil());
    const std::string kind = !isGuide ? what.substr(0, what.find('_')) : ClientMgr::Instance().IsInTheGame ? "lesson" : "guide";
    if (!file_.empty() && way_.size() < kStations && seen_.insert(kind).second) way_.push_back(Shrunk(TakePicture(), kSmaller));
  }

  void Save() const {
    if (!most_) return;
    const std::string way = file_.substr(0, file_.rfind(".png")) + "-way.png";
    Vantrel::Save(busiest_, file_);
    if (!way_.empty()) Vantrel::Save(StripOf(way_), way);
    std::printf("%s shows the hotel at its busiest, %s the way there\n", file_.c_str(), way.c_str());
  }

 private:
  static Pixels TakePicture() {
    DrawWorld();
    return ReadScreen();
  }
  std::string file_;
  std::size_t most_ = 0;
  Pixels busiest_;
  std::set<std::string> seen_;
  std::vector<Pixels> way_;
};

}  // namespace

void Autoplay(World& world) {
  const AppOptions& options = RunningOptions();
  int hotel = 0, won = 0;
  bool runs = true;
  Album album(options.screenshot);
  Newcomer newcomer;
  newcomer.looks = [&](const std::string& what) { album.See(what); };
  newcomer.frame = [&] {
    runs = RunFrame(world);
    return Time().delta;
  };
  EventListeners events;
  auto tell = [](const char* what, int id, const char* happened) {
    std::printf("%s %d %s\n", what, id, happened);
    std::fflush(stdout);
  };
  events.Add(EventEnum::HotelLevelSuccess, [&](const std::shared_ptr<HotelLevelCollection>& level) {
    tell("level", level->HotelLevelConfig->LevelId, "won");
    ++won;
  });
  events.Add(EventEnum::HotelLevelFail,
             [&](const std::shared_ptr<HotelLevelCollection>& level) { tell("level", level->HotelLevelConfig->LevelId, "lost"); });
  while (runs && (!options.headless || options.seconds > 0 || won < kEnough)) {
    newcomer.Play();
    album.LookAtHotel();
    if (TheHotel().map && std::exchange(hotel, ClientMgr::Instance().CurMapId()) != hotel) tell("hotel", hotel, "opened");
    if (newcomer.IsStuck()) throw std::runtime_error(Cat("the newcomer doesn't know how to go on from ", newcomer.Sees()));
  }
  album.Save();
}

}  // namespace Vantrel
