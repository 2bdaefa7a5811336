// What a frame costs in the busiest level of each hotel, while somebody plays it: bench_busy_levels [MAP ...]
//
// All hotels are visited in one run, one after the other: the last row's memory is what such a day leaves behind.
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "bench/frame_table.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "game/config/hotel_config_manager.h"
#include "game/level/hotel.h"
#include "game/level/session/hotel_visit.h"
#include "game/level/session/level_session.h"
#include "game/level/session/reach_level.h"
#include "game/session/client_mgr.h"
#include "game/ui/windows/ui_manager.h"
#include "tools/play/player.h"
#include "tools/play/progress.h"

using namespace Vantrel;

constexpr double kStep = 1 / 30.0;
constexpr int kFullAfter = 25 * 30, kFrames = 30 * 30;  // the hotel fills; then it is measured

static int BusiestLevel() {
  const auto& levels = Config::HotelConfigManager::Instance().HotelLevelConfigs;
  return std::max_element(levels.begin(), levels.end(), [](auto& a, auto& b) { return a.GuestCount < b.GuestCount; })->LevelId;
}

static void PlayAndPrint(int map, double emptyContext) {
  ReachLevel(map * 1000 + 1, "none");
  const int levelId = BusiestLevel();
  ReachLevel(levelId, "planned");
  UIManager::Instance().CloseAllWindows(true);
  ClientMgr::Instance().CurLevelId = levelId;
  TheHotel().level->Start({});
  TheHotel().level->GiveUpChance = true;
  Player player(*SkillNamed("average"));
  std::vector<double> own;
  std::vector<long> allocations;
  int calls = 0, quads = 0;
  std::size_t people = 0;
  for (int i = 0; i < kFullAfter + kFrames; ++i) {
    player.Play(kStep);
    FrameCost cost = StepWorld(kStep);
    Present();
    if (i < kFullAfter) continue;
    own.push_back(cost.own);
    allocations.push_back(cost.allocations);
    calls = std::max(calls, LastFrame().calls);
    quads = std::max(quads, LastFrame().quads);
    people = std::max(people, TheHotel().map->AllGuestsInMap.size());
  }
  std::sort(allocations.begin(), allocations.end());
  std::printf("%d  %6zu  %5d  %6.3f  %5d  %11ld  %6.0f\n", levelId, people, quads, Typical(own), calls, allocations[allocations.size() / 2],
              MemoryInMegabytes() - emptyContext);
  std::fflush(stdout);
  HotelVisit::QuitLevel();
}

int main(int count, char** words) {
  AddAssetSource(AssetFolder(ProgramFolder() + "/content"));
  SetScreenSize(1280, 720);
  SetLogSink([](Severity severity, const std::string& line) {
    if (severity == Severity::Error) std::fprintf(stderr, "%s\n", line.c_str());
  });
  World world;
  world.layout = LayOutAll;
  OpenDeviceIfClosed();
  Present();
  const double emptyContext = MemoryInMegabytes();
  if (!BeginNewGame(1)) return 1;
  std::vector<int> maps;
  for (int i = 1; i < count; ++i) maps.push_back(std::atoi(words[i]));
  if (maps.empty())
    for (const Config::HotelWorldMapConfig& map : Config::HotelConfigManager::Instance().HotelWorldMapConfigs) maps.push_back(map.MapId);
  std::puts("level  guests  quads  own ms  calls  allocations  MB beyond an empty context");
  std::puts("goal                      0.5      8            0     200");
  for (int map : maps) PlayAndPrint(map, emptyContext);
}
