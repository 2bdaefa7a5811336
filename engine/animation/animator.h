// Plays the clips of one file on its node and those below (engine/animation/clip.h). Each clip is a state of the same name; the
// first one plays whenever the node is shown.
//
//   if (!animator->Play("disappear", 0, [=] { Close(); })) Close();
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/playing.h"
#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace engine {

struct AnimationClip;

class Animator : public Component, public Playing {
  DESCRIBED(Animator, Component);
  FIELD(std::string, clips);  // the file's path: UI/Common/common_popup
  FIELD(float, speed, 1);     // 0 holds it
  FIELD(bool, unscaled);      // goes on while the game's time is held

 public:
  // Begins a state and shows it at once. `from`: 0 its start, 1 its end. False: it can't play, and nothing is called.
  // `onEnd` comes when the rest of the clip has passed on the clock, whatever becomes of the node; it is dropped when another
  // state is begun first. Who waits for an end wants to see the clip: a hidden node is shown.
  bool Play(std::string_view state, float from = 0, std::function<void()> onEnd = nullptr);
  bool Has(std::string_view state) const { return Find(state) != nullptr; }
  float Length(std::string_view state) const;  // seconds; 0 when there is no such state
  std::string State() const;                   // that plays, or has ended; "" when none did
  bool Moves() const;                          // the state has not ended

  void SetTrigger(std::string_view state);  // begins it in a later frame: one a frame, in the order in which they were set

  void Check(std::vector<std::string>& wrong) const override;
  void Advance(float gameSeconds, float realSeconds) override;
  void OnEnable() override;
  void OnFirstFrame() override;
  void OnDisable() override;

 private:
  struct Bound {          // a channel and what it changes
    Ref<Object> object;   // node or component
    int at = -1;          // segment or step
  };
  const AnimationClip* Find(std::string_view state) const;
  void Begin(const AnimationClip& clip, float from);
  void Apply();

  mutable const std::vector<AnimationClip>* file_ = nullptr;
  mutable std::string fileName_;
  const AnimationClip *clip_ = nullptr, *asked_ = nullptr;  // what plays; what was begun last from outside
  double time_ = 0;
  std::int64_t madeIn_ = 0;  // frame
  bool wasHidden_ = false, begunHidden_ = false;
  std::vector<Bound> bound_;
  std::vector<std::string> waiting_;  // states that are still to begin
};

}  // namespace engine
