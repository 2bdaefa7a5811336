#include "engine/scene/tween.h"

#include <algorithm>
#include <limits>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace engine {

float Eased(Ease ease, float t) {
  constexpr float kBack = 1.70158f;  // how far beyond the end: a tenth
  float rest = 1 - t;
  switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return 1 - rest * rest;
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * rest * rest;
    case Ease::InCubic: return t * t * t;
    case Ease::OutCubic: return 1 - rest * rest * rest;
    case Ease::InOutCubic: return t < 0.5f ? 4 * t * t * t : 1 - 4 * rest * rest * rest;
    case Ease::InSine: return 1 - std::cos(t * kPi / 2);
    case Ease::OutSine: return std::sin(t * kPi / 2);
    case Ease::InOutSine: return (1 - std::cos(t * kPi)) / 2;
    case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::OutCirc: return std::sqrt(1 - rest * rest);
    case Ease::InBack: return t * t * ((kBack + 1) * t - kBack);
    case Ease::OutBack: return 1 - rest * rest * ((kBack + 1) * rest - kBack);
  }
  return t;
}

// ---- setting up

Tween* Tween::SetEase(Ease ease) { return ease_ = ease, this; }
Tween* Tween::SetUnscaled(bool unscaled) { return unscaled_ = unscaled, this; }
Tween* Tween::SetDelay(float seconds) { return delay_ = seconds, this; }
Tween* Tween::SetLoops(int times, bool backAndForth) { return loops_ = times, backAndForth_ = backAndForth, this; }
Tween* Tween::OnLoop(Call call) { return onLoop_ = std::move(call), this; }
Tween* Tween::OnDone(Call call) { return onDone_ = std::move(call), this; }

Tween* Tween::Append(Ref<Tween> tween) { return Insert(duration_, std::move(tween)); }
Tween* Tween::Append(Call call) { return Insert(duration_, std::move(call)); }
Tween* Tween::AppendPause(float seconds) { return duration_ += seconds, this; }
Tween* Tween::Insert(float at, Ref<Tween> tween) {
  tween->inSequence_ = true;  // this one moves it from now on
  float end = at + tween->Total();
  duration_ = std::max(duration_, end);
  items_.push_back({at, end, std::move(tween), nullptr});
  return this;
}
Tween* Tween::Insert(float at, Call call) {
  duration_ = std::max(duration_, at);
  items_.push_back({at, at, nullptr, std::move(call)});
  return this;
}

float Tween::Total() const {
  return loops_ < 0 ? std::numeric_limits<float>::infinity() : delay_ + duration_ * static_cast<float>(loops_);
}

// ---- running

static void Run(const Tween::Call& call) {
  if (!call) return;
  Tween::Call held = call;  // the call may end the tween that owns it
  Guarded("a tween's call", held);
}

void Tween::Show(float share) {
  if (!std::exchange(begun_, true) && begin_) begin_();
  bool back = backAndForth_ && round_ % 2 == 1;
  if (apply_) apply_(Eased(ease_, back ? 1 - share : share));
}

void Tween::Advance(float seconds) {
  elapsed_ += seconds;
  if (Reach(elapsed_) && elapsed_ >= Total()) Finish();
}

bool Tween::Reach(double time) {
  time -= delay_;
  if (time < 0) return true;
  int round = loops_ - 1;  // the last one, unless there is time left in an earlier one
  if (duration_ > 0) {
    double rounds = std::floor(time / duration_);
    if (loops_ < 0 || rounds < round) round = static_cast<int>(rounds);
  } else if (loops_ < 0) {
    round = round_ + 1;  // without length it goes round once a frame
  }
  for (;;) {
    bool whole = round_ < round;
    float to = whole ? duration_ : std::min(duration_, static_cast<float>(time - static_cast<double>(round_) * duration_));
    bool reached = items_.empty() || ReachInSequence(to);
    if (reached) {
      at_ = to;
      Show(duration_ > 0 ? at_ / duration_ : 1);
    }
    if (!reached || Stopped()) {
      elapsed_ = delay_ + static_cast<double>(round_) * duration_ + at_;
      return false;
    }
    if (!whole) return true;
    ++round_;
    at_ = 0;
    RewindItems();
    Run(onLoop_);
    if (Stopped()) return false;
  }
}

// Goes from event to event, so that a call which pauses the sequence stops it exactly there.
bool Tween::ReachInSequence(float time) {
  for (;;) {
    Item* next = nullptr;
    float when = time;
    for (Item& item : items_) {
      float due = item.state == Item::Waiting ? item.at : item.end;
      if (item.state == Item::Over || due > time || (next && due >= when)) continue;
      next = &item;
      when = due;
    }
    at_ = std::max(at_, when);
    for (std::size_t i = 0; i < items_.size(); ++i) {
      if (items_[i].state != Item::Running || &items_[i] == next) continue;
      Ref<Tween> tween = items_[i].tween;
      if (!tween->TargetGone() && tween->Alive()) tween->Reach(at_ - items_[i].at);
      if (Stopped()) return false;
    }
    if (!next) return true;
    if (next->state == Item::Waiting && next->tween) {
      next->state = Item::Running;
      continue;
    }
    next->state = Item::Over;
    if (Ref<Tween> tween = next->tween) {
      if (!tween->TargetGone() && tween->Reach(tween->Total())) tween->Finish();
    } else if (!next->tween.get()) {
      Run(next->call);
    }
    if (Stopped()) return false;
  }
}

void Tween::Finish() {
  done_ = true;
  Ref<Tween> self = this;
  Run(onDone_);
  if (!inSequence_) Kill();
}

void Tween::Kill() {
  if (!Alive()) return;
  Die();
  LetGo();
}

// Its target and what its calls hold may hold this tween.
void Tween::LetGo() {
  onLoop_ = onDone_ = nullptr;
  items_.clear();
  target_ = nullptr;
}

void Tween::Complete() {
  if (std::isinf(Total())) return Kill();
  Ref<Tween> self = this;
  Ref<Object> target = target_;
  while (Alive() && !done_) {  // its calls may pause it: it ends all the same
    paused_ = false;
    elapsed_ = Total();
    if (Reach(elapsed_)) Finish();
  }
}

void Tween::RewindItems() {
  for (Item& item : items_) {
    item.state = Item::Waiting;
    if (!item.tween) continue;
    item.tween->round_ = 0;
    item.tween->at_ = 0;
    item.tween->done_ = false;
    item.tween->RewindItems();
  }
}

// ---- all of them

Tweens::~Tweens() {
  for (const Ref<Tween>& t : std::exchange(tweens_, {})) t->LetGo();
}

void Tweens::Run() {
  const Clock& clock = Time();
  ++depth_;
  for (std::size_t i = 0, n = tweens_.size(); i < n; ++i) {
    Ref<Tween> t = tweens_[i];
    if (!t->Playing() || t->inSequence_) continue;
    Ref<Object> target = t->target_;  // stays while the tween is at it, though one of its calls may end it
    if (t->TargetGone()) {
      t->Kill();
      continue;
    }
    float delta = t->unscaled_ ? clock.unscaledDelta : clock.delta;
    Guarded("a tween", [&] { t->Advance(t->madeIn_ == clock.frame ? 0 : delta); });
  }
  if (--depth_ == 0) std::erase_if(tweens_, [](const Ref<Tween>& t) { return !t->Alive() || t->done_ || t->inSequence_; });
}

void Tweens::KillAll(bool complete) {
  for (const Ref<Tween>& t : std::vector(tweens_)) complete ? t->Complete() : t->Kill();
}

// ---- kinds of tweens

Ref<Tween> MakeTween(Ref<Object> target, float seconds, std::function<void()> begin, std::function<void(float)> apply) {
  Ref<Tween> tween = new Tween;
  tween->target_ = std::move(target);
  tween->duration_ = std::max(0.0f, seconds);
  tween->begin_ = std::move(begin);
  tween->apply_ = std::move(apply);
  tween->madeIn_ = Time().frame;
  World::Get().tweens.tweens_.push_back(tween);
  return tween;
}

Ref<Tween> Delay(Ref<Object> owner, float seconds, Tween::Call call) {
  return MakeTween(std::move(owner), seconds, nullptr, nullptr)->SetUnscaled()->OnDone(std::move(call));
}
Ref<Tween> Sequence(Ref<Object> target) { return MakeTween(std::move(target), 0, nullptr, nullptr); }

template <class T>
static Ref<Tween> TweenNode(Ref<Node> node, T to, float seconds, T (*get)(Node&), void (*set)(Node&, T)) {
  Node* n = node.get();  // the tween holds it as its target
  return TweenValue<T>(node, [=] { return get(*n); }, [=](T v) { set(*n, v); }, to, seconds);
}

Ref<Tween> MoveTo(Ref<Node> node, Vec2 position, float seconds) {
  return TweenNode<Vec2>(
      node, position, seconds, [](Node& n) -> Vec2 { return n.position; }, [](Node& n, Vec2 v) { n.position = {v, n.position.z}; });
}
Ref<Tween> MoveXTo(Ref<Node> node, float x, float seconds) {
  return TweenNode<float>(node, x, seconds, [](Node& n) { return n.position.x; }, [](Node& n, float v) { n.position.x = v; });
}
Ref<Tween> MoveYTo(Ref<Node> node, float y, float seconds) {
  return TweenNode<float>(node, y, seconds, [](Node& n) { return n.position.y; }, [](Node& n, float v) { n.position.y = v; });
}
Ref<Tween> MoveInWorldTo(Ref<Node> node, Vec2 position, float seconds) {
  return TweenNode<Vec2>(
      node, position, seconds, [](Node& n) -> Vec2 { return n.WorldPosition(); },
      [](Node& n, Vec2 v) { n.SetWorldPosition({v, n.WorldPosition().z}); });
}
Ref<Tween> ScaleTo(Ref<Node> node, float scale, float seconds) { return ScaleTo(std::move(node), {scale, scale}, seconds); }
Ref<Tween> ScaleTo(Ref<Node> node, Vec2 scale, float seconds) {
  return TweenNode<Vec2>(
      node, scale, seconds, [](Node& n) -> Vec2 { return n.scale; }, [](Node& n, Vec2 v) { n.scale = {v, n.scale.z}; });
}
Ref<Tween> TurnTo(Ref<Node> node, float degrees, float seconds) {
  return TweenNode<float>(node, degrees, seconds, [](Node& n) { return n.rotation.z; }, [](Node& n, float v) { n.rotation.z = v; });
}

}  // namespace engine
