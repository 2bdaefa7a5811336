// Copies of a template that fly one after the other along a bent line, as when new furniture is unlocked.
//
//   float seconds = TransformFly::FlyToTarget(spark, panel->WorldPosition(), bed, layer, {}, [=](int copy) { ... });
#pragma once

#include <functional>

#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace Vantrel::TransformFly {
using namespace engine;

ENUM(ControlType, Left, Right);  // to which side the way bends

struct FlyData {
  int objCount = 3;
  float duration = 0.5f;         // of the first; each of the others takes 0.15 s more
  bool scaleAnimate = false;
  float scaleTo = 1;
  ControlType controlType = ControlType::Left;
  Ref<Node> attachEffect;        // copied below each
  Ref<Node> firstSpecialTip;     // of the template: only the first one has it
  float delayCallback = -1;      // seconds after an arrival; negative: at once
};

// To where the target is by then. Gives the seconds until the last has arrived; `callback` hears the number of each that does.
float FlyToTarget(const Ref<Node>& flyTemplate, Vec2 from, const Ref<Node>& target, const Ref<Node>& parent, const FlyData& data,
                  std::function<void(int)> callback = nullptr);
float FlyToTarget(const Ref<Node>& flyTemplate, Vec2 from, Vec2 target, const Ref<Node>& parent, const FlyData& data,
                  std::function<void(int)> callback = nullptr);

// Moves a node itself; `arrived` doesn't come when the node is gone on the way.
Ref<Tween> FlyAlong(const Ref<Node>& flying, Vec2 from, Vec2 control, std::function<Vec2()> to, float seconds,
                    std::function<void()> arrived);
Ref<Tween> DoBezier(const Ref<Node>& flying, Vec2 from, Vec2 to, float seconds,
                    std::function<void()> arrived = nullptr);  // bent by chance

}  // namespace Vantrel::TransformFly
