// Values that move over time, delayed calls, and sequences of both. They are rules of the game, not only decoration: what
// follows on a tween's end comes unless its target is gone.
//
//   MoveTo(node, {0, 40}, 0.3f)->SetEase(Ease::OutBack)->OnDone([=] { ... });
//   Ref<Tween> later = Delay(this, 2, [=] { ... });
//   Sequence(node)->Append(ScaleTo(node, 1.1f, 0.16f))->Append(ScaleTo(node, 1, 0.08f));
//
// A tween starts at the moment it is made and first moves in the next frame. When its target is gone it ends without a word.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/base/object.h"

namespace engine {

class Node;

ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InSine, OutSine, InOutSine, InCirc, OutCirc, InBack,
     OutBack);
float Eased(Ease ease, float t);

class Tween final : public Object {
 public:
  using Call = std::function<void()>;

  // ---- setting up; each gives the tween itself back
  Tween* SetEase(Ease ease);                       // quadratic-out unless said otherwise
  Tween* SetUnscaled(bool unscaled = true);        // goes on while the game's time is held
  Tween* SetDelay(float seconds);
  Tween* SetLoops(int times, bool backAndForth = false);  // -1: for ever
  Tween* OnLoop(Call call);
  Tween* OnDone(Call call);

  // ---- sequences
  Tween* Append(Ref<Tween> tween);                 // after all that is in it
  Tween* Append(Call call);
  Tween* AppendPause(float seconds);
  Tween* Insert(float at, Ref<Tween> tween);
  Tween* Insert(float at, Call call);

  // ---- while it runs
  void Pause() { paused_ = true; }                 // from one of its own sequence's calls: stops exactly there
  void Play() { paused_ = false; }
  void Complete();                                 // jumps to its end, calls included; one that never ends is killed
  void Kill();                                     // stops where it is
  bool Playing() const { return Alive() && !paused_ && !done_; }
  bool Done() const { return done_; }

 private:
  friend class Tweens;
  struct Item {
    float at, end;
    Ref<Tween> tween;  // or
    Call call;
    enum { Waiting, Running, Over } state = Waiting;
  };
  float Total() const;  // with delay and all rounds
  void Advance(float seconds);
  bool Reach(double time);           // counted from its start; false: one of its calls paused or ended it on the way
  bool ReachInSequence(float time);  // counted from the start of the round
  void Show(float share);
  void Finish();
  void LetGo();
  void RewindItems();
  bool Stopped() const { return !Alive() || (paused_ && !inSequence_); }
  bool TargetGone() const { return target_.get() && !target_; }

  Ref<Object> target_;
  std::function<void()> begin_;       // notes where the value is when the tween starts
  std::function<void(float)> apply_;  // 0 to 1 and back, eased
  std::vector<Item> items_;
  Call onLoop_, onDone_;
  double elapsed_ = 0;
  float duration_ = 0, delay_ = 0;
  float at_ = 0;  // in this round
  int loops_ = 1, round_ = 0;
  Ease ease_ = Ease::OutQuad;
  bool unscaled_ = false, backAndForth_ = false, paused_ = false, begun_ = false, done_ = false, inSequence_ = false;
  std::int64_t madeIn_ = 0;  // frame
  friend Ref<Tween> MakeTween(Ref<Object>, float, std::function<void()>, std::function<void(float)>);
};

// The general form: `begin` runs when the tween starts, `apply` with each step's eased share.
Ref<Tween> MakeTween(Ref<Object> target, float seconds, std::function<void()> begin, std::function<void(float)> apply);

// From what `get` gives at the start to `to`.
template <class T>
Ref<Tween> TweenValue(Ref<Object> target, std::function<T()> get, std::function<void(T)> set, T to, float seconds) {
  struct State {
    std::function<T()> get;
    std::function<void(T)> set;
    T from, to;
  };
  auto state = std::make_shared<State>(State{std::move(get), std::move(set), T{}, to});
  return MakeTween(
      std::move(target), seconds, [state] { state->from = state->get(); },
      [state](float t) { state->set(t == 1 ? state->to : Lerp(state->from, state->to, t)); });
}

Ref<Tween> Delay(Ref<Object> owner, float seconds, Tween::Call call);  // unscaled time unless SetUnscaled(false)
Ref<Tween> Sequence(Ref<Object> target);

Ref<Tween> MoveTo(Ref<Node> node, Vec2 position, float seconds);       // its position from the anchor
Ref<Tween> MoveXTo(Ref<Node> node, float x, float seconds);
Ref<Tween> MoveYTo(Ref<Node> node, float y, float seconds);
Ref<Tween> MoveInWorldTo(Ref<Node> node, Vec2 position, float seconds);
Ref<Tween> ScaleTo(Ref<Node> node, float scale, float seconds);
Ref<Tween> ScaleTo(Ref<Node> node, Vec2 scale, float seconds);
Ref<Tween> TurnTo(Ref<Node> node, float degrees, float seconds);

class Tweens {
 public:
  ~Tweens();
  void Run();
  void KillAll(bool complete);
  std::size_t Count() const { return tweens_.size(); }

 private:
  friend class Tween;
  friend Ref<Tween> MakeTween(Ref<Object>, float, std::function<void()>, std::function<void(float)>);
  std::vector<Ref<Tween>> tweens_;  // in the order they were made: of two on one value the later wins the frame
  int depth_ = 0;
};

}  // namespace engine
