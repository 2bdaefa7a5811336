#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/sound_clip.h"
#include "engine/audio/speaker.h"
#include "engine/base/clock.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace engine {

COMPONENT(SoundSource);

// Stands on the kept node, so that it hears of every frame and outlives every scene.
class Sounds : public Component {
 public:
  static Sounds& Get() {
    static Weak<Sounds> sounds;
    if (!sounds) sounds = Node::Create("Sounds", World::Get().Kept())->Add<Sounds>();
    return *sounds.Lock();
  }

  void OnLateFrame() override {
    for (const Ref<SoundSource>& s : playing) {
      if (inBackground_) s->since_ = Time().unscaledTime;
      else s->Advance();
    }
    std::erase_if(playing, [](const Ref<SoundSource>& s) { return !s || s->state_ == SoundSource::State::Stopped; });
    Show();
  }
  void OnPause(bool paused) override {
    inBackground_ = paused;
    Show();  // the next frame may be long in coming
  }

  std::vector<Ref<SoundSource>> playing;
  std::unique_ptr<Speaker> speaker;

 private:
  void Show();
  bool inBackground_ = false;
  std::vector<Heard> heard_;
};

void Sounds::Show() {
  if (!speaker) return;
  heard_.clear();
  for (const Ref<SoundSource>& s : playing) {
    float blend = Clamp01(s->spatialBlend), nearest = std::max(s->minDistance, 0.001f);
    Vec2 way = blend > 0 ? Vec2(s->node->WorldPosition()) : Vec2{};  // from the middle of the scene
    float distance = std::clamp(way.Length(), nearest, std::max(nearest, s->maxDistance));
    heard_.push_back({.number = s->number_,
                      .clip = s->playing_,
                      .seconds = s->seconds_,
                      .loop = s->loop,
                      .paused = s->Paused() || inBackground_,
                      .spatial = blend > 0,
                      .volume = Clamp01(s->volume) * Lerp(1.0f, nearest / distance, blend),
                      .pitch = s->Speed(),
                      .side = std::clamp(way.x / std::max(way.Length(), nearest), -1.0f, 1.0f) * blend});
  }
  speaker->Show(heard_, Time().unscaledTime);
}

bool SoundSource::Play() {
  static std::uint64_t last = 0;
  playing_ = Running() ? LoadSound(clip) : nullptr;
  state_ = playing_ ? State::Playing : State::Stopped;
  if (!playing_) return false;
  number_ = ++last;
  seconds_ = 0;
  since_ = Time().unscaledTime;
  std::vector<Ref<SoundSource>>& all = Sounds::Get().playing;
  if (std::find(all.begin(), all.end(), Ref(this)) == all.end()) all.push_back(this);
  return true;
}

void SoundSource::Stop() { state_ = State::Stopped; }

void SoundSource::Hold(bool paused) {
  if (state_ != (paused ? State::Playing : State::Paused)) return;
  Advance();
  if (state_ != State::Stopped) state_ = paused ? State::Paused : State::Playing;
}

float SoundSource::Speed() const { return std::clamp(pitch, 0.01f, 100.0f); }

double SoundSource::Seconds() const {
  if (state_ != State::Playing) return seconds_;
  double seconds = seconds_ + (Time().unscaledTime - since_) * Speed();
  double length = playing_->Seconds();
  return loop ? std::fmod(seconds, length) : std::min(seconds, length);
}
bool SoundSource::Playing() const { return state_ == State::Playing && (loop || Seconds() < playing_->Seconds()); }

void SoundSource::Advance() {
  const double now = Time().unscaledTime;
  if (state_ == State::Playing && !Playing()) Stop();
  seconds_ = Seconds();
  since_ = now;
}

void SoundSource::Check(std::vector<std::string>& wrong) const {
  if (clip.empty() || LoadSound(clip)) return;
  std::string unknown = CheckName("sound", clip.substr(clip.rfind('/') + 1));
  wrong.push_back(unknown.empty() ? Cat("there is no sound ", clip) : unknown);
}

void SoundSource::OnFirstFrame() {
  if (playAtStart) Play();
}

void UseSoundCard() { Sounds::Get().speaker = std::make_unique<Speaker>(""); }
void RecordSound(std::string file) { Sounds::Get().speaker = std::make_unique<Speaker>(file); }

}  // namespace engine
