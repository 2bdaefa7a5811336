#include "engine/animation/effect.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/animation/trail.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/device.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

using testing::ElementsAre;

class EffectTest : public testing::Test {
 protected:
  void SetUp() override {
    AddAssetSource(AssetFolder("content/art"));
    SetEffectSounds([this](const std::string& sound) { sounds.push_back(sound); });
    SetScreenSize(200, 200);
    canvas = Node::Create("canvas", nullptr);
    canvas->scale = {0.01f, 0.01f, 1};
    coin = Node::Create("coin", canvas);
    coin->size = {60, 60};
  }
  void TearDown() override {
    SetEffectSounds(nullptr);
    ClearAssetSources();
  }
  void Run(double seconds) {
    for (double t = 0; t < seconds - 1e-6; t += 0.05) world.Frame(0.05);
  }
  int Quads() {
    DrawWorld();
    return LastFrame().quads;
  }
  World world;
  Ref<Node> canvas, coin;
  std::vector<std::string> sounds;
  LogCapture log;  // no atlas here: its pictures are stripes
};

TEST_F(EffectTest, PlayedByNameItSoundsDrawsAndGoes) {
  Ref<Effect> burst = PlayEffect("coin_burst", coin);  // 0.7 s
  Run(0.2);
  EXPECT_THAT(sounds, ElementsAre("sfx_Level_Money"));
  EXPECT_GT(Quads(), 5);
  Run(0.45);
  EXPECT_TRUE(burst);
  Run(0.1);
  EXPECT_FALSE(burst);
  EXPECT_EQ(Quads(), 0);
  EXPECT_FALSE(PlayEffect("big_bang", coin));
  EXPECT_TRUE(log.Has("big_bang"));
}

TEST_F(EffectTest, AnEndlessOneBeginsAnewWithItsNodeAndFinishesWhenStopped) {
  Ref<Effect> steam = coin->Add<Effect>();
  steam->recipe = "coffee_steam";
  Run(3);
  EXPECT_GT(Quads(), 0);
  steam->Stop();
  EXPECT_GT(Quads(), 0);
  Run(3);
  EXPECT_EQ(Quads(), 0);
  EXPECT_FALSE(steam->Runs());
  coin->SetActive(false);
  coin->SetActive(true);
  EXPECT_TRUE(steam->Runs());
  EXPECT_GT(Quads(), 0);
}

TEST_F(EffectTest, ItDrawsNothingOnALayerThatNoCameraShows) {
  PlayEffect("vfx_BG", coin);
  Run(0.1);
  EXPECT_GT(Quads(), 0);
  canvas->layer = "OutUI";
  EXPECT_EQ(Quads(), 0);
}

// Counters move and windows close when a flight has landed.
TEST_F(EffectTest, FlightsAlwaysArrive) {
  std::vector<std::string> arrived;
  auto note = [&](const char* name) { return [&arrived, name] { arrived.push_back(name); }; };
  Ref<Node> window = Node::Create("window", canvas);
  Fly("vfx_Trail_Coin_0", window, {1, 1}, coin, note("coin"));
  Fly("no such flight", window, {}, coin, note("no recipe"), {}, 0.3f);
  Fly("vfx_Trail_Coin_0", nullptr, {}, nullptr, note("nowhere"), {}, 0.5f);
  world.Frame(0);  // of the call
  window->Destroy();
  Run(0.35);
  EXPECT_THAT(arrived, ElementsAre("no recipe"));
  Run(0.4);
  EXPECT_THAT(arrived, ElementsAre("no recipe", "nowhere"));
  Time().timeScale = 0;
  Run(1);
  Time().timeScale = 1;
  Run(0.1);
  EXPECT_THAT(arrived, ElementsAre("no recipe", "nowhere", "coin"));
}

TEST_F(EffectTest, ATrailFollowsAndIsForgotten) {
  Ref<Trail> trail = coin->Add<Trail>();
  for (int i = 0; i < 10; ++i) {
    coin->position.x += 10;
    world.Frame(0.05);
  }
  EXPECT_GT(Quads(), 5);
  trail->Clear();
  EXPECT_EQ(Quads(), 0);
  coin->position.x += 10;
  world.Frame(0.05);
  Run(0.6);
  EXPECT_EQ(Quads(), 0);
}

}  // namespace
}  // namespace engine
