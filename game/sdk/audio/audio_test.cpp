#include <gtest/gtest.h>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {
namespace {

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    Time() = Clock();
    AddAssetSource([](const std::string& path) -> Bytes {
      for (const char* file : {"Sound/sfx_button_s.ogg", "BGM/bg_title.ogg", "BGM/bg_hotel11/bg_hotel11.ogg"})
        if (path == "audios/" + Lower(file)) return std::make_shared<std::string>(Folder("content/sound/Audios").Read(file).value());
      return nullptr;
    });
  }
  ~AudioTest() override { ClearAssetSources(); }
  void Run(double seconds) {
    for (double t = 0; t < seconds - 1e-6; t += 0.05) world.Frame(0.05);
  }
  float Volume(int id) { return all.GetAudio(id) ? all.GetAudio(id)->audioSource->volume : -1; }
  World world;
  Audio::AudioManager& all = Audio::AudioManager::Instance();
  const std::string music = "Audios/BGM/bg_title", other = "Audios/BGM/bg_hotel11/bg_hotel11", sound = "Audios/Sound/sfx_button_s";
};

TEST_F(AudioTest, MusicFadesOverAndFollowsItsSwitch) {
  int first = all.PlayMusic(music, {.loop = true, .persist = true});
  Run(0.5);
  EXPECT_NEAR(Volume(first), 0.5f, 0.06f);
  Run(1);
  all.globalVolume = all.globalMusicVolume = 0.5f;
  Run(0.05);
  EXPECT_EQ(Volume(first), 0.25f);
  all.globalVolume = all.globalMusicVolume = 1;
  int second = all.PlayMusic(other, {.loop = true, .persist = true});
  Run(0.5);
  EXPECT_NEAR(Volume(first) + Volume(second), 1, 0.01f);
  Run(0.6);
  EXPECT_FALSE(all.GetAudio(first));

  all.SetMusicClose(true);
  int third = all.PlayMusic(music, {.loop = true, .persist = true});
  AudioManager::ResumeAll();
  EXPECT_FALSE(all.AnyMusicPlaying());
  Run(2);
  all.SetMusicClose(false);
  EXPECT_TRUE(all.AnyMusicPlaying());
  EXPECT_TRUE(all.GetAudio(third));
}

TEST_F(AudioTest, SoundsEndWithTheirClipTheirSwitchOrTheirScene) {
  int once = all.PlaySound(sound, {}), loop = all.PlaySound(sound, {.loop = true});
  EXPECT_EQ(Volume(once), 1);
  Run(1);
  EXPECT_FALSE(all.GetAudio(once));
  EXPECT_TRUE(all.GetAudio(loop));
  world.ChangeScene([] {});
  Run(0.1);
  EXPECT_FALSE(all.GetAudio(loop));
  int kept = AudioManager::PlaySound("sfx_button_s", true);
  all.SetSoundClose(true);
  Run(0.05);
  EXPECT_FALSE(all.GetAudio(kept));
  EXPECT_EQ(AudioManager::PlaySound("sfx_button_s"), -1);
  all.SetSoundClose(false);
  LogCapture log;
  AudioManager::PlayMusic("none", true);
  Run(0.05);
  EXPECT_FALSE(all.AnyMusicPlaying());
}

}  // namespace
}  // namespace Vantrel
