// What 60 walking characters cost a frame: their clips alone, as in a game without a screen, and with all their bones.
#include <benchmark/benchmark.h>

#include "engine/animation/skeleton_graphic.h"
#include "engine/base/assets.h"
#include "engine/scene/world.h"

using namespace engine;

static void Characters(benchmark::State& state, bool posed) {
  AddAssetSource(AssetFolder("content/art"));
  World world;
  std::vector<Ref<SkeletonGraphic>> guests;
  const char* skins[] = {"business", "elderly", "surfer", "student", "artist", "chef", "waiter", "receptionist", "musician"};
  for (std::size_t i = 0; i < 60; ++i) {
    guests.push_back(Node::Create("guest", nullptr)->Add<SkeletonGraphic>());
    guests.back()->skin = skins[i % std::size(skins)];
    guests.back()->Play("walk", true);
  }
  for (auto _ : state) {
    world.Frame(1 / 60.0);
    if (posed)
      for (auto& guest : guests) benchmark::DoNotOptimize(guest->BonePlace(0));
  }
}

BENCHMARK_CAPTURE(Characters, clips, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Characters, poses, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_MAIN();
