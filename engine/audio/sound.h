// Sounds that play at a node. The game's go through its AudioManager (game/sdk/audio), which heeds the player's switches.
//
//   Lamp + SoundSource clip=Audios/Sound/hum loop=true volume=0.5 playAtStart=true
//
// When a sound ends is a matter of the clock, so it ends in the same frame with a sound card, without one, and in a headless
// run. Time is unscaled: sounds go on while the game is held.
#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace engine {

struct SoundClip;

class SoundSource : public Component {
  DESCRIBED(SoundSource, Component);
  FIELD(std::string, clip);  // the path of the asset, without ".ogg"
  FIELD(bool, loop);         // without a gap
  FIELD(bool, playAtStart);
  FIELD(float, volume, 1);
  FIELD(float, pitch, 1);          // 2: twice as fast and an octave higher
  FIELD(float, spatialBlend);      // 0: heard alike everywhere, 1: from where its node is
  FIELD(float, minDistance, 1);    // full volume up to here; then half at twice the distance
  FIELD(float, maxDistance, 500);  // no quieter beyond
  METHOD(Play);
  METHOD(Stop);

 public:
  bool Play();  // from its beginning; false when there is no such sound, or its node is hidden
  void Pause() { Hold(true); }
  void Continue() { Hold(false); }
  void Stop();

  bool Playing() const;  // not when it is paused
  bool Paused() const { return state_ == State::Paused; }
  double Seconds() const;  // how far it is into its clip

  void Check(std::vector<std::string>& wrong) const override;
  void OnFirstFrame() override;
  void OnDisable() override { Stop(); }

 private:
  friend class Sounds;
  void Hold(bool paused);
  float Speed() const;
  void Advance();

  enum class State : std::uint8_t { Stopped, Playing, Paused } state_ = State::Stopped;
  std::shared_ptr<const SoundClip> playing_;
  std::uint64_t number_ = 0;        // of this playing of it
  double seconds_ = 0, since_ = 0;  // into the clip, at that moment of the clock
};

void UseSoundCard();                 // until then nothing is heard
void RecordSound(std::string file);  // from now on into a WAV file, in step with the clock; no sound card is used

}  // namespace engine
