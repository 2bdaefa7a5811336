#include "game/session/set_model.h"

#include "game/bi/hotel_bi.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/sdk/device/haptics.h"
#include "game/sdk/storage/records/cook.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

static StorageCook& Cook() { return StorageManager::Instance().GetStorage<StorageCook>(); }
static StorageHotel& Hotel() { return StorageManager::Instance().GetStorage<StorageHotel>(); }

void SetModel::Init() {
  Audio::AudioManager::Instance().SetMusicClose(MusicClose());
  Audio::AudioManager::Instance().SetSoundClose(SoundClose());
}

bool SetModel::MusicClose() const { return Cook().MusicClose(); }
void SetModel::SetMusicClose(bool close) {
  Cook().SetMusicClose(close);
  Audio::AudioManager::Instance().SetMusicClose(close);
}

bool SetModel::SoundClose() const { return Cook().SoundEffectClose(); }
void SetModel::SetSoundClose(bool close) {
  Cook().SetSoundEffectClose(close);
  Audio::AudioManager::Instance().SetSoundClose(close);
}

bool SetModel::ShakeEnable() const { return Hotel().ShakeEnable(); }
void SetModel::SetShakeEnable(bool enable) {
  Hotel().SetShakeEnable(enable);
  HapticsManager::Active = enable;
  HotelBI::SendGameEvent(Protocol::BiEventBrightvale::GAME_EVENT_VIBERATION_CHANGE, enable ? "1" : "0");
}

}  // namespace Vantrel
