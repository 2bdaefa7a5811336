#include "game/ui/effects/transform_fly.h"

#include "game/ui/effects/effect_fly.h"
#include "game/ui/effects/effect_manager.h"

namespace Vantrel::TransformFly {

Ref<Tween> FlyAlong(const Ref<Node>& flying, Vec2 from, Vec2 control, std::function<Vec2()> to, float seconds,
                    std::function<void()> arrived) {
  return MakeTween(flying, seconds, nullptr,
                   [=, node = flying.get(), to = std::move(to)](float t) {
                     node->SetWorldPosition({Bezier(t, from, control, to()), node->WorldPosition().z});
                   })
      ->SetEase(Ease::Linear)
      ->OnDone(std::move(arrived));
}

Ref<Tween> DoBezier(const Ref<Node>& flying, Vec2 from, Vec2 to, float seconds, std::function<void()> arrived) {
  return FlyAlong(flying, from, ControlByChance(from, to), [to] { return to; }, seconds, std::move(arrived));
}

// One unit from the middle of the way, towards the point (d.y, -d.x) of the world or away from it: ways bend
// differently in each part of the screen.
static Vec2 Control(Vec2 from, Vec2 to, ControlType side) {
  Vec2 way = to - from, middle = (from + to) * 0.5f, towards = Vec2{way.y, -way.x} - middle;
  float far = towards.Length();
  if (side == ControlType::Left && far <= 1) return middle + towards;
  return far == 0 ? middle : middle + towards * ((side == ControlType::Left ? 1 : -1) / far);
}

static float Fly(const Ref<Node>& flyTemplate, Vec2 from, std::function<Vec2()> to, const Ref<Node>& parent, const FlyData& data,
                 std::function<void(int)> callback) {
  constexpr float kGap = 0.15f;
  const Vec2 control = Control(from, to(), data.controlType);
  if (data.firstSpecialTip) data.firstSpecialTip->SetActive(false);
  for (int i = data.objCount - 1; i >= 0; --i) {  // the first lies on top
    if (i == 0 && data.firstSpecialTip) data.firstSpecialTip->SetActive(true);
    const float seconds = data.duration + static_cast<float>(i) * kGap;
    auto report = [=, after = data.delayCallback] {
      if (!callback) return;
      if (after < 0) callback(i);
      else EffectManager::Instance().SetEndCallback(after, [=] { callback(i); });
    };
    if (!flyTemplate) {
      EffectManager::Instance().SetEndCallback(seconds, report);
      continue;
    }
    Ref<Node> copy = flyTemplate->Clone(parent);
    copy->SetWorldPosition({from, copy->WorldPosition().z});
    copy->SetActive(true);
    if (data.attachEffect) data.attachEffect->Clone(copy)->SetLocalPosition({});
    if (data.scaleAnimate) ScaleTo(copy, data.scaleTo, seconds);
    FlyAlong(copy, from, control, to, seconds, [=] {
      copy->Destroy();
      report();
    });
  }
  return data.duration + static_cast<float>(data.objCount) * kGap;
}

float FlyToTarget(const Ref<Node>& flyTemplate, Vec2 from, Vec2 target, const Ref<Node>& parent, const FlyData& data,
                  std::function<void(int)> callback) {
  return Fly(flyTemplate, from, [target] { return target; }, parent, data, std::move(callback));
}

float FlyToTarget(const Ref<Node>& flyTemplate, Vec2 from, const Ref<Node>& target, const Ref<Node>& parent, const FlyData& data,
                  std::function<void(int)> callback) {
  auto place = [target = Weak<Node>(target), last = target ? Vec2(target->WorldPosition()) : from]() mutable {
    if (target) last = target->WorldPosition();
    return last;
  };
  return Fly(flyTemplate, from, place, parent, data, std::move(callback));
}

}  // namespace Vantrel::TransformFly
