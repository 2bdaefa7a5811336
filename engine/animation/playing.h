// What goes on with the clock whether its node is shown or not: the ends of clips and flights carry the game's rules.
#pragma once

#include <functional>

namespace engine {

class Component;

class Playing {
 public:
  virtual void Advance(float gameSeconds, float realSeconds) = 0;  // once a frame, after the tweens

 protected:
  ~Playing() = default;

 private:
  friend class Players;
  bool listed_ = false;
};

void KeepPlaying(Component& component);  // one that is Playing, from now on until it is gone

// The call comes after that time on the clock, whatever ends meanwhile.
void CallAfter(float seconds, bool unscaled, std::function<void()> call);

}  // namespace engine
