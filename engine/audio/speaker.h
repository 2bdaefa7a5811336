// Makes sounds audible: on the sound card, or in a file that keeps step with the game's clock.
//
// It is told each frame what plays, and finds out by itself what has begun, changed or gone since. So it may come late, fail
// or be missing, and the game doesn't notice.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct SoundClip;

inline constexpr float kCommonGain = 0.8f;  // of all that sounds: room for many at once

struct Heard {
  std::uint64_t number;  // stays the same from frame to frame
  std::shared_ptr<const SoundClip> clip;
  double seconds;  // into the clip
  bool loop, paused, spatial;
  float volume, pitch;
  float side;  // -1 left to 1 right, when spatial
};

class Speaker {
 public:
  explicit Speaker(const std::string& recording);  // "": the sound card
  ~Speaker();
  void Show(std::vector<Heard>& sounds, double now);  // keeps only those that get a voice

 private:
  struct Parts;
  void OpenCard();
  void LookForCard(double now);
  std::unique_ptr<Parts> parts_;
  bool hadCard_ = false;
  double nextLook_ = 0;
};

}  // namespace engine
