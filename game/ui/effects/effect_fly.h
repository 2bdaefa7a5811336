// A picture, or any node, that flies along a bent line and arrives: what receives it swells, a spark flashes, a sound rings.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/animation/effect.h"
#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace Vantrel {
using namespace engine;

// A reward's icon of scale 1 is so wide, whatever its own size is.
inline constexpr float kFlyWidth = 320 * kUnitsPerPixel;

struct EffectData {
  Picture sprite;                   // none: what the template shows
  Vec2 srcPos, destPos;             // in the world, as the next one
  std::optional<Vec2> controlPos;   // bends the way; empty: by chance
  Weak<Node> destTrans;             // followed instead of destPos while it exists
  float time = 1, delay = 0;
  std::function<void()> action;     // always runs, `time` seconds after the call
  float scale = 1;                  // of the sprite
  float delayDestory = 2;           // seconds that it stays after its arrival, for its trail to fade
  Weak<Node> endTrans;              // swells when it is reached
  bool playFeedback = true;         // a spark
  bool hideImageEnd = false;        // at once, instead of shrinking away
};

class EffectFly : public Component {
  DESCRIBED(EffectFly, Component);

 public:
  std::string Sound;                // on arrival
  std::string FeedBackSound;        // together with the spark
  std::string FeedbackEffectRes;    // the spark; "": the one that belongs to the flight
  std::function<void(const Ref<Node>&)> cleanCallback;  // takes the node when it is over; none: it is destroyed

  void InitData(EffectData data);   // it sets off
  void StopAndDestroy();            // wherever it is; its action still runs

  void OnFrame(float deltaTime) override;

 private:
  void ShowSprite();
  Vec2 End() const;
  void Arrive();
  EffectData data_;
  Ref<Effect> look_;                // draws the flight, if the template has one that can; otherwise the node itself flies
  Ref<Tween> shrinking_;
  float flown_ = 0;
  bool arrived_ = false;
};

Vec2 Bezier(float t, Vec2 from, Vec2 control, Vec2 to);
Vec2 ControlByChance(Vec2 from, Vec2 to, float across = 0.4f);  // `across`: how far it may lie aside, as a share of the way

}  // namespace Vantrel
