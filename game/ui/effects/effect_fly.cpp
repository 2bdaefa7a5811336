#include "game/ui/effects/effect_fly.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/scene/component_class.h"
#include "engine/ui/image.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/effects/effect_manager.h"

namespace Vantrel {

COMPONENT(EffectFly);

Vec2 Bezier(float t, Vec2 from, Vec2 control, Vec2 to) {
  t = Clamp01(t);
  return Lerp(Lerp(from, control, t), Lerp(control, to, t), t);
}

Vec2 ControlByChance(Vec2 from, Vec2 to, float across) {
  float x = Chance().Float(-across, across), y = Chance().Float(0.2f, 0.9f);
  return from + (to - from) * Vec2{x, y};
}

static const Recipe* FlightOf(const Ref<Effect>& effect) {
  const Recipe* recipe = effect ? Recipe::Named(effect->recipe) : nullptr;
  return recipe && recipe->flight ? recipe : nullptr;
}

static void MoveInWorld(const Ref<Node>& node, Vec2 place) { node->SetWorldPosition({place, node->WorldPosition().z}); }

void EffectFly::InitData(EffectData data) {
  data_ = std::move(data);
  if (!data_.controlPos) data_.controlPos = ControlByChance(data_.srcPos, End());
  look_ = node->Get<Effect>();
  if (!FlightOf(look_)) look_ = nullptr;
  if (data_.sprite) ShowSprite();
  MoveInWorld(node, data_.srcPos);
  flown_ = 0;
  arrived_ = false;
  SetEnabled(true);
  if (data_.endTrans) EffectManager::Instance().Arrives(data_.delay + data_.time);
}

void EffectFly::ShowSprite() {
  const float width = data_.scale * kFlyWidth;
  if (look_) {
    look_->picture = data_.sprite;
    look_->size = width / (FlightOf(look_)->flight->size * kUnitsPerPixel);
  } else if (Ref<Image> image = node->GetBelow<Image>()) {
    image->picture = data_.sprite;
    image->SetNativeSize();
    float scale = width / data_.sprite->size.x;
    image->node->scale = {scale, scale, 1};
  }
}

Vec2 EffectFly::End() const {
  Ref<Node> followed = data_.destTrans.Lock();
  return followed ? Vec2(followed->WorldPosition()) : data_.destPos;
}

void EffectFly::OnFrame(float deltaTime) {
  if (deltaTime <= 0) return;  // the game is held
  if (arrived_) {
    if ((data_.delayDestory -= deltaTime) <= 0) StopAndDestroy();
    return;
  }
  if (data_.delay > 0) {
    data_.delay -= deltaTime;
    return;
  }
  if (flown_ >= data_.time) return Arrive();
  if (look_ && flown_ == 0) {
    look_->flight = {data_.srcPos, End(), data_.controlPos, data_.time, false};
    look_->Play();
  }
  flown_ += deltaTime;
  if (look_) look_->flight.to = End();
  MoveInWorld(node, Bezier(flown_ / data_.time, data_.srcPos, *data_.controlPos, End()));
}

void EffectFly::Arrive() {
  arrived_ = true;
  if (Ref<Node> end = data_.endTrans.Lock()) Sequence(end)->Append(ScaleTo(end, 1.5f, 0.2f))->Append(ScaleTo(end, 1, 0.15f));
  if (data_.playFeedback) {
    std::string own = look_ ? FlightOf(look_)->flight->landName : "vfx_Feedback_001";
    EffectManager& effects = EffectManager::Instance();
    if (Ref<Node> spark = effects.PlayEffectCache(FeedbackEffectRes.empty() ? own : FeedbackEffectRes, effects.EffectRoot(), 2))
      MoveInWorld(spark, node->WorldPosition());
    if (!FeedBackSound.empty()) AudioManager::PlaySound(FeedBackSound);
  }
  if (!Sound.empty()) AudioManager::PlaySound(Sound);

  if (data_.delayDestory <= 0) return StopAndDestroy();
  if (look_ && data_.hideImageEnd) {
    look_->picture = {};
  } else if (!look_) {
    float step = data_.hideImageEnd ? 0 : std::min(0.5f, data_.delayDestory);
    shrinking_ = Sequence(node)->Append(ScaleTo(node, 1.4f, step * 0.4f))->Append(ScaleTo(node, 0, step * 0.5f));
  }
}

void EffectFly::StopAndDestroy() {
  SetEnabled(false);
  if (shrinking_) shrinking_->Kill();
  if (auto clean = std::exchange(cleanCallback, nullptr)) clean(node);
  else node->Destroy();
}

}  // namespace Vantrel
