// Sounds as files: Ogg Vorbis, by the path of the asset without its ending ("Audios/Sound/sfx_button_s").
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/assets.h"

struct OggVorbis_File;

namespace engine {

struct SoundClip {
  std::string path;  // normalised
  Bytes bytes;
  int channels = 1, rate = 44100;
  std::int64_t frames = 0;  // of one sample a channel
  double Seconds() const { return static_cast<double>(frames) / rate; }
};

// Reads the head of the file only, once a path. Empty when it is missing or damaged; the log says which.
std::shared_ptr<const SoundClip> LoadSound(std::string_view path);

// Makes samples of a clip, from any thread.
class SoundReader {
 public:
  explicit SoundReader(Bytes bytes);  // throws when this is no sound
  ~SoundReader();
  SoundReader(const SoundReader&) = delete;

  int Channels() const;
  int Rate() const;
  std::int64_t Frames() const;
  std::size_t Read(std::span<std::int16_t> samples);  // how many came; fewer only at the end. Damaged parts are left out
  void Seek(std::int64_t frame);

 private:
  struct Memory;
  std::unique_ptr<Memory> memory_;
  std::unique_ptr<OggVorbis_File> file_;
};

}  // namespace engine
