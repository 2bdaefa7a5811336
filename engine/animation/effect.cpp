#include "engine/animation/effect.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/words.h"
#include "engine/graphics/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"

namespace engine {
namespace {

std::function<void(const std::string&)> g_playSound;

}  // namespace

// What has received a flight grows for a moment and comes back.
class Receiver : public Component {
  DESCRIBED(Receiver, Component);

 public:
  void Receive(const Recipe* recipe, float flightTime) {
    recipe_ = recipe;
    flightTime_ = flightTime;
    since_ = Time().time;
  }
  void Surround(Painter& painter) override {
    if (!recipe_) return;
    Vec2 grown = PopOf(*recipe_, true, {.time = flightTime_ + Time().time - since_, .flightTime = flightTime_});
    painter.Place({grown.x, 0, 0, grown.y, 0, 0});
  }

 private:
  const Recipe* recipe_ = nullptr;
  float flightTime_ = 0;
  double since_ = 0;
};
COMPONENT(Receiver);

COMPONENT(Effect);

void SetEffectSounds(std::function<void(const std::string&)> play) { g_playSound = std::move(play); }

// ---- time

void Effect::Check(std::vector<std::string>& wrong) const {
  if (recipe.empty() || Recipe::Named(recipe)) return;
  std::vector<std::string_view> known;
  for (const Recipe& r : Recipe::All()) known.push_back(r.name);
  wrong.push_back(NoSuch("effect", recipe, known));
}

bool Effect::Play() {
  played_ = Recipe::Named(recipe);
  if (!played_) {
    LogError(PlaceOf(*this, "Play"), ": there is no effect ", recipe);
    return false;
  }
  static std::uint32_t another = 0;
  seed_ = seed ? static_cast<std::uint32_t>(seed) : ++another;
  time_ = 0;
  stopped_ = std::numeric_limits<double>::infinity();
  madeIn_ = Time().frame;
  KeepPlaying(*this);
  return true;
}

void Effect::Stop() {
  if (played_) stopped_ = std::min(stopped_, time_ + played_->warm);
}

void Effect::Seek(double seconds) { time_ = seconds; }

void Effect::OnEnable() {
  if (playsAtOnce && !recipe.empty()) Play();
}
void Effect::OnFirstFrame() {
  if (!played_) OnEnable();  // its fields were set after it was added
}

void Effect::Advance(float gameSeconds, float realSeconds) {
  if (!played_ || madeIn_ == Time().frame) return;
  const double from = time_;
  time_ += unscaled ? realSeconds : gameSeconds;
  const Recipe& r = *played_;
  const double flies = !r.flight ? 0 : flight.seconds > 0 ? flight.seconds : r.flight->time;
  auto sound = [&](const std::vector<Recipe::Sound>& sounds, double begin) {
    if (silent || !Running() || !g_playSound) return;
    for (const Recipe::Sound& s : sounds)
      if (Reaches(from, time_, static_cast<float>(begin) + s.time, r.length, false)) g_playSound(s.name);
  };
  sound(r.sounds, 0);
  if (r.flight && r.flight->land && flight.lands) sound(r.flight->land->sounds, flies);

  double end = r.length + (r.flight ? flies - r.flight->time : 0);
  if (r.length <= 0) {
    float longest = 0;
    for (const Recipe::Part& part : r.parts) longest = std::max({longest, part.life.from, part.life.to});
    end = stopped_ - r.warm + longest;
  }
  if (time_ < end) return;
  played_ = nullptr;
  if (auto ended = onEnd) ended();
}

// ---- drawing

Vec2 Effect::Origin() const { return node->Rectangle().centre(); }

Moment Effect::Now() const {
  Moment now{.time = time_, .seed = seed_, .flightTime = flight.seconds, .lands = flight.lands, .stopped = stopped_};
  if (!played_->flight) return now;
  const Affine fromWorld = node->WorldMatrix().Inverse();
  auto pixels = [&](Vec2 world) {
    Vec2 at = (fromWorld(world) - Origin()) / (kUnitsPerPixel * size);
    return Vec2{at.x, -at.y};
  };
  now.start = pixels(flight.from);
  now.end = pixels(flight.to);
  if (flight.control) now.control = pixels(*flight.control);
  return now;
}

void Effect::DrawParticle(Painter& painter, const Particle& p) const {
  Picture shown = p.view ? p.view->Get() : picture;
  if (!shown || p.size <= 0 || p.opacity <= 0) return;
  const float unit = kUnitsPerPixel * size, width = p.size * unit / shown->size.x;
  const float height = width * std::copysign(std::max(std::abs(p.tall), 0.08f), p.tall);
  const float sine = std::sin(-p.turn * kRadians), cosine = std::cos(p.turn * kRadians);
  const Vec2 at = Origin() + Vec2{p.x, -p.y} * unit;
  painter.SetAdding(p.adding);
  painter.Draw(shown, {cosine * width, sine * width, -sine * height, cosine * height, at.x, at.y}, p.colour.Faded(p.opacity));
}

// What stands on a floor hangs by its foot, and is scaled from there.
static Affine Popped(const Recipe& recipe, const Moment& now, Vec2 pivot, Vec2 origin) {
  Vec2 scale = PopOf(recipe, false, now);
  Vec2 fixed = {origin.x, pivot.y == 0 ? 0 : origin.y};
  return {scale.x, 0, 0, scale.y, fixed.x * (1 - scale.x), fixed.y * (1 - scale.y)};
}

void Effect::Surround(Painter& painter) {
  if (!played_) return;
  const Moment now = Now();
  particles_.clear();
  Show(*played_, now, particles_);
  for (const Particle& p : particles_)
    if (p.behind) DrawParticle(painter, p);
  painter.SetAdding(false);
  painter.Place(Popped(*played_, now, node->pivot, Origin()));
}

void Effect::DrawAbove(Painter& painter) {
  if (!played_) return;
  painter.Place(Popped(*played_, Now(), node->pivot, Origin()).Inverse());
  for (const Particle& p : particles_) {
    if (p.behind) continue;
    if (p.inside) painter.DrawInside(node->Get<Image>().get(), painter.rectangle(), [&] { DrawParticle(painter, p); });
    else DrawParticle(painter, p);
  }
}

// ---- by name

Ref<Effect> PlayEffect(std::string_view recipe, const Ref<Node>& node) {
  if (!node || !Recipe::Named(recipe)) {
    LogError("the effect ", recipe, " can't play: there is no such recipe or node");
    return nullptr;
  }
  Ref<Effect> effect = node->Add<Effect>();
  effect->playsAtOnce = false;
  effect->recipe = recipe;
  effect->onEnd = [e = effect.get()] { e->Destroy(); };
  effect->Play();
  return effect;
}

void Fly(std::string_view recipe, const Ref<Node>& layer, Vec2 from, const Ref<Node>& target, std::function<void()> arrived,
         Picture picture, float seconds) {
  const Recipe* found = Recipe::Named(recipe);
  if (seconds <= 0) seconds = found && found->flight ? found->flight->time : Recipe::Flight().time;
  if (found && found->flight && layer && target) {
    Ref<Node> node = Node::Create("Flight", layer);
    Ref<Effect> effect = PlayEffect(recipe, node);
    effect->picture = picture;
    effect->flight = {from, target->WorldPosition(), {}, seconds};
    effect->onEnd = [n = node.get()] { n->Destroy(); };
  } else {
    LogError("nothing flies as ", recipe, ": there is no such flight, layer or target");
  }
  CallAfter(seconds, false, [=] {
    if (found && target) target->GetOrAdd<Receiver>()->Receive(found, seconds);
    if (arrived) arrived();
  });
}

}  // namespace engine
