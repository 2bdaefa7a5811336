// Music and sounds of the game, by name:
//
//   AudioManager::PlaySound("sfx_button_s");
//   AudioManager::PlayMusic("bg_hotel11/bg_hotel11", true); // fades in while what played before fades out
//
// The player's switches hold for everything that goes through here.
#pragma once

#include <map>
#include <string>

#include "engine/audio/sound.h"
#include "game/framework/manager.h"

namespace Vantrel::Audio {

enum class AudioType { Music, Sound };

// One playing clip, with a fade of its own.
struct Audio {
  AudioType audioType;
  std::string clip;
  Ref<SoundSource> audioSource;
  float fadeInSeconds = 0, fadeOutSeconds = 0;
  float volume = 0, targetVolume = 1;  // before the common volumes
  bool stopping = false;
  float onFadeStartVolume = 0, fadeInterpolater = 0, tempFadeSeconds = -1;  // the present fade
  std::int64_t frame = 0;  // in which it began

  void Stop();
  void SetVolume(float target, float fadeSeconds = -1);  // -1: its own fade time
  void Update(float common, float unscaledSeconds);
};

// For those who need more than a name. Clips are paths of assets.
class AudioManager : public Manager<AudioManager> {
 public:
  struct Options {
    float volume = 1;
    bool loop = false, persist = false;   // goes on through changes of scene
    float fadeInSeconds = 1, fadeOutSeconds = 1;
    float currentMusicfadeOutSeconds = -1;  // of the music that ends for it; -1: each its own
    Ref<Node> source = nullptr;             // heard from there
    float pitch = 1;
  };
  int PlayMusic(const std::string& clip, const Options& options);
  int PlaySound(const std::string& clip, const Options& options);  // -1 while sounds are switched off
  void StopAllMusic(float fadeOutSeconds = -1);
  void StopAllSounds();
  void StopSoundById(int id);
  void PauseAllMusic() { SetPaused(AudioType::Music, true); }
  void ResumeAllMusic();  // not while music is switched off
  void PauseAllSounds() { SetPaused(AudioType::Sound, true); }
  void ResumeAllSounds() { SetPaused(AudioType::Sound, false); }
  Audio* GetAudio(int id);  // nullptr once it has ended
  int BegunNow(const std::string& clip) const;  // an id; -1: none began in this frame
  bool AnyMusicPlaying() const;
  bool IsPresentMusic(const std::string& clip) const;  // paused or not; one that fades out is none

  bool MusicClose() const { return musicClosed_; }
  void SetMusicClose(bool close);
  bool SoundClose() const { return soundClosed_; }
  void SetSoundClose(bool close);
  float globalVolume = 1, globalMusicVolume = 1, globalSoundsVolume = 1;

  void OnFrame(float) override;

 private:
  int Add(AudioType type, const std::string& clip, const Options& options, float fadeIn, float fadeOut);
  void SetPaused(AudioType type, bool paused);
  std::map<int, Audio> audios_;  // by id
  Ref<Node> ofScene_;  // ends with it, and so do the sounds there
  int nextId_ = 0;
  bool musicClosed_ = false, soundClosed_ = false;
};

}  // namespace Vantrel::Audio

namespace Vantrel::AudioManager {

void PlayMusic(const std::string& musicName, bool loop);
void ChangeBGM(const std::string& musicName);  // in a loop; the one that plays already goes on
// An id to stop it by; -1 while sounds are switched off. Five coins that land at once make one sound: more would only be louder.
int PlaySound(const std::string& soundName, bool loop = false);
void StopSoundById(int soundId);
void StopAllMusic();
void StopAllSound();
void SetMusicEnable(bool enable);  // silent, but going on
void SetSoundEnable(bool enable);
void PauseAll();
void ResumeAll();
void PauseAllMusic();
void ResumeAllMusic();
void ResumeAllSound();

}  // namespace Vantrel::AudioManager
