// Bursts, trails, dust and snow by the name of their recipe (content/effects; docs/animation.md), at the node they belong to:
// behind it, over it and all below it.
//
//   Coffee + Effect recipe=coffee_steam
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/playing.h"
#include "engine/animation/recipe.h"
#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace engine {

class Effect : public Component, public Playing {
  DESCRIBED(Effect, Component);
  FIELD(std::string, recipe);
  FIELD(bool, playsAtOnce, true);  // whenever its node is shown
  FIELD(bool, unscaled);           // goes on while the game's time is held
  FIELD(bool, silent);             // somebody else plays its sounds
  FIELD(float, size, 1);           // 1.25 on the map, which is seen smaller than it is drawn
  FIELD(int, seed);                // 0: another one each time
  FIELD(Picture, picture);         // that flies, where the recipe leaves it to the game

 public:
  struct Flight {                  // of recipes that fly; world points
    Vec2 from, to;
    std::optional<Vec2> control;   // empty: by chance
    float seconds = 0;             // 0: the recipe's
    bool lands = true;             // false: somebody else shows how it lands
  };
  Flight flight;

  bool Play();                     // from its start; false, with a log line, when there is no such recipe
  void Stop();                     // nothing new is born, the living finish
  std::function<void()> onEnd;     // when nothing is left of it

  void Check(std::vector<std::string>& wrong) const override;
  void Advance(float gameSeconds, float realSeconds) override;
  void OnEnable() override;
  void OnFirstFrame() override;
  void Surround(Painter& painter) override;
  void DrawAbove(Painter& painter) override;

 private:
  Moment Now() const;
  Vec2 Origin() const;             // the middle of its node
  void DrawParticle(Painter& painter, const Particle& particle) const;
  const Recipe* played_ = nullptr;
  std::uint32_t seed_ = 0;
  double time_ = 0, stopped_ = 0;
  std::int64_t madeIn_ = 0;        // frame
  std::vector<Particle> particles_;  // of the frame that is being drawn
};

// Who plays the effects' sounds, by name; set once by the program.
void SetEffectSounds(std::function<void(const std::string& sound)> play);

}  // namespace engine
