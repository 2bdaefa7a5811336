#include "engine/audio/speaker.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <future>
#include <map>

#include "engine/audio/sound_clip.h"
#include "engine/base/log.h"
#include "engine/base/worker.h"

namespace engine {
namespace {

using Samples = std::vector<std::int16_t>;

constexpr std::size_t kVoices = 32;  // the loudest are heard
constexpr double kStreamed = 10;     // longer clips are decoded while they play
constexpr std::size_t kPieces = 30;  // of a tenth of a second: the cushion for a frame that takes long
constexpr double kLate = 0.1;        // a sound that is decoded this late still starts at its beginning
constexpr int kRecordedRate = 44100;
constexpr double kLooksAgain = 2;    // seconds

// Both channels whatever the clip has: a single one would be played from in front, and more quietly.
std::size_t ReadWide(SoundReader& reader, std::span<std::int16_t> samples) {
  if (reader.Channels() == 2) return reader.Read(samples);
  std::size_t count = reader.Read(samples.first(samples.size() / 2));
  for (std::size_t i = count; i-- > 0;) samples[2 * i] = samples[2 * i + 1] = samples[i];
  return count * 2;
}

Samples Decode(const SoundClip& clip, bool wide) {
  SoundReader reader(clip.bytes);
  Samples samples(static_cast<std::size_t>(clip.frames * (wide ? 2 : clip.channels)));
  samples.resize(wide ? ReadWide(reader, samples) : reader.Read(samples));
  return samples;
}

}  // namespace

struct Speaker::Parts {
  struct Decoded {
    std::shared_ptr<const SoundClip> clip;
    std::future<Samples> samples;
    ALuint buffer = 0;
  };
  struct Voice {
    Heard heard;
    bool shown = false;
    double endsAt = 0;                    // when it is no longer shown
    ALuint source = 0;                    // 0: its clip is still being decoded
    std::unique_ptr<SoundReader> reader;  // of a long clip, with buffers of its own
    std::vector<ALuint> buffers, free;
  };

  ~Parts();
  bool Ready();
  void Record(double now);
  Decoded& Find(const std::shared_ptr<const SoundClip>& clip, bool wide);
  void Start(Voice& voice);
  void Update(Voice& voice);
  void Refill(Voice& voice);
  void End(Voice& voice, double now);
  void Free(Voice& voice);

  std::future<ALCcontext*> opening;
  ALCcontext* context = nullptr;
  std::map<std::pair<const SoundClip*, bool>, Decoded> clips;
  std::vector<Voice> voices;
  Samples piece;

  std::FILE* file = nullptr;
  double recordedFrom = -1;
  std::int64_t recorded = 0;  // frames
  Worker worker;
};

template <class F>
static auto Ask(Worker& worker, F find) {
  auto task = std::make_shared<std::packaged_task<std::invoke_result_t<F>()>>(std::move(find));
  worker.Do([task] { (*task)(); });
  return task->get_future();
}

static ALCcontext* OpenContext(bool recorded) {
  static constexpr ALCint kForFile[] = {ALC_FORMAT_CHANNELS_SOFT,
                                        ALC_STEREO_SOFT,
                                        ALC_FORMAT_TYPE_SOFT,
                                        ALC_SHORT_SOFT,
                                        ALC_FREQUENCY,
                                        kRecordedRate,
                                        ALC_HRTF_SOFT,
                                        ALC_FALSE,
                                        ALC_OUTPUT_LIMITER_SOFT,
                                        ALC_FALSE,
                                        0},
                          kForCard[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};  // a rare peak that is louder isn't cut
  ALCdevice* device = recorded ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, recorded ? kForFile : kForCard) : nullptr;
  if (device && !context) alcCloseDevice(device);
  if (context) {
    alcMakeContextCurrent(context);
    alDistanceModel(AL_NONE);
    alListenerf(AL_GAIN, kCommonGain);
  }
  return context;
}

static void WriteHeader(std::FILE* file, std::int64_t frames) {
  auto bytes = static_cast<std::uint32_t>(frames * 4);
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t rest;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatSize = 16;
    std::uint16_t format = 1, channels = 2;
    std::uint32_t rate = kRecordedRate, bytesASecond = kRecordedRate * 4;
    std::uint16_t frameSize = 4, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t size;
  } header{.rest = bytes + 36, .size = bytes};
  static_assert(sizeof header == 44);
  std::fseek(file, 0, SEEK_SET);
  std::fwrite(&header, sizeof header, 1, file);
  std::fseek(file, 0, SEEK_END);
}

void Speaker::OpenCard() {
  if (!std::filesystem::exists("/dev/snd")) setenv("ALSOFT_DRIVERS", "pulse", 0);  // others fill the console with complaints
  parts_ = std::make_unique<Parts>();
  parts_->opening = Ask(parts_->worker, [] { return OpenContext(false); });  // may take a tenth of a second
}

// A sound server that ends takes its card along: until it is back, it is asked for again and again.
void Speaker::LookForCard(double now) {
  if (parts_->file || parts_->opening.valid() || now < nextLook_) return;
  nextLook_ = now + kLooksAgain;
  ALCint isThere = !hadCard_;
  if (parts_->context) alcGetIntegerv(alcGetContextsDevice(parts_->context), ALC_CONNECTED, 1, &isThere);
  if (isThere) hadCard_ = hadCard_ || parts_->context;
  else OpenCard();
}

Speaker::Speaker(const std::string& recording) {
  if (recording.empty()) {
    OpenCard();
    return;
  }
  parts_ = std::make_unique<Parts>();
  parts_->file = std::fopen(recording.c_str(), "wb");
  if (parts_->file) {
    WriteHeader(parts_->file, 0);
    parts_->context = OpenContext(true);
  } else {
    LogError("no sound can be recorded to ", recording);
  }
}
Speaker::~Speaker() = default;

Speaker::Parts::~Parts() {
  if (opening.valid()) context = opening.get();
  for (Voice& voice : voices) Free(voice);
  if (file) {
    WriteHeader(file, recorded);
    std::fclose(file);
  }
  if (!context) return;
  ALCdevice* device = alcGetContextsDevice(context);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context);
  alcCloseDevice(device);
}

bool Speaker::Parts::Ready() {
  if (opening.valid() && opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    context = opening.get();
    if (!context) LogInfo("there is no sound card, so the game is silent");
  }
  return context;
}

void Speaker::Show(std::vector<Heard>& sounds, double now) {
  LookForCard(now);
  Parts& p = *parts_;
  if (!p.Ready()) return;
  if (p.file) p.Record(now);
  if (sounds.size() > kVoices) {
    auto rank = [](const Heard& h) { return std::tuple(h.paused, h.clip->Seconds() <= kStreamed, -h.volume, h.number); };
    std::nth_element(sounds.begin(), sounds.begin() + kVoices, sounds.end(),
                     [&](const Heard& a, const Heard& b) { return rank(a) < rank(b); });
    sounds.erase(sounds.begin() + kVoices, sounds.end());
  }
  for (Parts::Voice& voice : p.voices) voice.shown = false;
  for (const Heard& heard : sounds) {
    auto voice =
        std::find_if(p.voices.begin(), p.voices.end(), [&](const Parts::Voice& v) { return v.heard.number == heard.number; });
    if (voice == p.voices.end()) voice = p.voices.insert(voice, Parts::Voice{});
    voice->heard = heard;
    voice->shown = true;
  }
  for (Parts::Voice& voice : p.voices) voice.shown ? p.Update(voice) : p.End(voice, now);
  std::erase_if(p.voices, [](const Parts::Voice& v) { return !v.shown && !v.source; });
}

Speaker::Parts::Decoded& Speaker::Parts::Find(const std::shared_ptr<const SoundClip>& clip, bool wide) {
  Decoded& decoded = clips[{clip.get(), wide}];
  if (!decoded.clip) {
    std::erase_if(clips, [](const auto& entry) {  // others have taken their place, such as those of a newer pack
      const Decoded& old = entry.second;
      if (old.clip.use_count() != 1) return false;
      alDeleteBuffers(1, &old.buffer);
      return true;
    });
    decoded.clip = clip;
    // It lets go of the clip before its answer is there: who holds it tells above which are old.
    decoded.samples = Ask(worker, [clip = clip, wide]() mutable { return Decode(*std::exchange(clip, nullptr), wide); });
  }
  return decoded;
}

void Speaker::Parts::Start(Voice& v) {
  const SoundClip& clip = *v.heard.clip;
  const bool wide = !v.heard.spatial || clip.channels == 2, late = v.heard.seconds > kLate;
  ALuint buffer = 0;
  if (clip.Seconds() <= kStreamed) {
    Decoded& decoded = Find(v.heard.clip, wide);
    if (decoded.samples.valid()) {
      if (!file && decoded.samples.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
      Samples samples = decoded.samples.get();
      alGenBuffers(1, &decoded.buffer);
      alBufferData(decoded.buffer, wide ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                   static_cast<ALsizei>(samples.size() * 2), clip.rate);
    }
    buffer = decoded.buffer;
  }
  alGetError();
  alGenSources(1, &v.source);
  if (alGetError()) return;
  alSourcei(v.source, AL_SOURCE_RELATIVE, AL_TRUE);
  alSourcei(v.source, AL_DIRECT_CHANNELS_SOFT, wide || !buffer);
  if (buffer) {
    alSourcei(v.source, AL_BUFFER, static_cast<ALint>(buffer));
    if (late) alSourcef(v.source, AL_SEC_OFFSET, static_cast<float>(v.heard.seconds));
  } else {
    v.reader = std::make_unique<SoundReader>(clip.bytes);
    if (late) v.reader->Seek(static_cast<std::int64_t>(v.heard.seconds * clip.rate));
    v.buffers.resize(kPieces);
    alGenBuffers(kPieces, v.buffers.data());
    v.free = v.buffers;
  }
}

void Speaker::Parts::Update(Voice& v) {
  const Heard& heard = v.heard;
  v.endsAt = 0;
  if (!v.source && !heard.paused) Start(v);
  if (!v.source) return;
  if (v.reader) Refill(v);
  else alSourcei(v.source, AL_LOOPING, heard.loop);
  alSourcef(v.source, AL_GAIN, heard.volume);
  alSourcef(v.source, AL_PITCH, heard.pitch);
  alSource3f(v.source, AL_POSITION, heard.side, 0, -std::sqrt(1 - heard.side * heard.side));

  ALint state;
  alGetSourcei(v.source, AL_SOURCE_STATE, &state);
  if (heard.paused && state == AL_PLAYING) alSourcePause(v.source);
  bool dry = v.reader && state == AL_STOPPED;  // a frame took longer than the cushion
  if (!heard.paused && (state == AL_INITIAL || state == AL_PAUSED || dry)) alSourcePlay(v.source);
}

void Speaker::Parts::Refill(Voice& v) {
  ALint done = 0;
  alGetSourcei(v.source, AL_BUFFERS_PROCESSED, &done);
  v.free.resize(v.free.size() + static_cast<std::size_t>(done));
  alSourceUnqueueBuffers(v.source, done, v.free.data() + v.free.size() - done);

  const int rate = v.heard.clip->rate;
  piece.resize(static_cast<std::size_t>(rate / 10 * 2));
  for (int pieces = file ? kPieces : 2; pieces > 0 && !v.free.empty(); --pieces) {  // two a frame fill the cushion soon enough
    std::size_t size = ReadWide(*v.reader, piece);
    while (v.heard.loop && size < piece.size()) {  // the beginning follows the end within one piece
      v.reader->Seek(0);
      std::size_t more = ReadWide(*v.reader, std::span(piece).subspan(size));
      if (!more) break;
      size += more;
    }
    if (!size) return;
    alBufferData(v.free.back(), AL_FORMAT_STEREO16, piece.data(), static_cast<ALsizei>(size * 2), rate);
    alSourceQueueBuffers(v.source, 1, &v.free.back());
    v.free.pop_back();
  }
}

void Speaker::Parts::End(Voice& v, double now) {
  if (v.source && v.endsAt == 0) {
    const Heard& heard = v.heard;
    // The card is a little behind the clock: a sound that is through may end by itself. Any other is faded, or it would click.
    bool through = !heard.loop && (heard.clip->Seconds() - heard.seconds) / heard.pitch < 0.2;
    if (!through) alSourcef(v.source, AL_GAIN, 0);
    v.endsAt = now + (through ? 0.5 : 0.1);
  }
  if (now >= v.endsAt) Free(v);
}

void Speaker::Parts::Free(Voice& v) {
  if (!v.source) return;
  alDeleteSources(1, &v.source);
  alDeleteBuffers(static_cast<ALsizei>(v.buffers.size()), v.buffers.data());
  v.source = 0;
}

void Speaker::Parts::Record(double now) {
  if (recordedFrom < 0) recordedFrom = now;
  const std::int64_t due = std::llround((now - recordedFrom) * kRecordedRate);
  Samples out;
  while (recorded < due) {
    std::int64_t frames = std::min<std::int64_t>(due - recorded, kRecordedRate / 10);
    out.resize(static_cast<std::size_t>(frames * 2));
    alcRenderSamplesSOFT(alcGetContextsDevice(context), out.data(), static_cast<ALCsizei>(frames));
    std::fwrite(out.data(), 4, static_cast<std::size_t>(frames), file);
    recorded += frames;
    for (Voice& voice : voices)
      if (voice.reader) Refill(voice);
  }
}

}  // namespace engine
