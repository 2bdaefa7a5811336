#include "game/home/currency_flight.h"

#include "game/effects/effect_manager.h"
#include "game/framework/event_names.h"
#include "game/player/user_data.h"
#include "game/sdk/audio/audio_manager.h"

namespace Vantrel::CurrencyUtils {

static const char* SoundOf(int resourceId) {
  switch (resourceId) {
    case UserData::Diamond: return "sfx_add_diamond";
    case UserData::Coin: return "sfx_get_coin";
    default: return "sfx_button_s";
  }
}

void FlyCurrencyItem(int resourceId, const Ref<Node>& icon, const Ref<Node>& target, float seconds, float scaleTo,
                     std::function<void()> arrived) {
  if (!icon || !target) return arrived();
  AudioManager::PlaySound(SoundOf(resourceId));
  Send(EventEnum::OnUpdateCurrency);
  Send(EventEnum::OnFlyStarAudio);
  auto land = [arrived = std::move(arrived)] {
    Send(EventEnum::OnFlyStarOverAudio);
    arrived();
  };
  if (!EffectManager::Instance().FlyStar(icon, icon->WorldPosition(), target, seconds, land, scaleTo, 0.2f)) land();
}

}  // namespace Vantrel::CurrencyUtils
