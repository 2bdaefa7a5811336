#include "game/sdk/audio/hotel_audio_model.h"

#include "game/sdk/audio/audio_manager.h"

namespace Vantrel {

struct EventSound {
  const char *event, *sound;
};
static constexpr EventSound kSounds[] = {
    {EventEnum::ONOpenSelectPanel, "sfx_room_decor_appear"},
    {EventEnum::OnSelectComfirm, "sfx_ui_Common_ClickButton"},
    {EventEnum::OnDecoSelectChange, "sfx_ui_Common_ClickButton"},
    {EventEnum::OnFlyReputationExp, "sfx_ui_Common_Score"},
    {EventEnum::OnFlyReputationExpAttach, "sfx_ui_Common_Score_down"},
    {EventEnum::OnFlyStarAudio, "sfx_ui_Common_Star"},
    {EventEnum::OnFlyStarOverAudio, "sfx_ui_Common_Star_down"},
    {EventEnum::OnRoomClean, "sfx_room_decor_Clean"},
    {EventEnum::OnRoomCompleteShow, "sfx_room_decor_Complete01_show"},
    {EventEnum::OnRoomCompleteItemDrop, "sfx_room_decor_Complete02_drop"},
    {EventEnum::OnRoomCompleteFlashLight, "sfx_room_decor_Complete03_light"},
};

void HotelAudioModel::Init() {
  EventDispatcher& events = EventDispatcher::Instance();
  for (const EventSound& row : kSounds) {
    events.RemoveEventListener(row.event, {this, &HotelAudioModel::OnEvent});
    events.AddEventListener(row.event, {this, &HotelAudioModel::OnEvent});
  }
}

void HotelAudioModel::OnEvent(BaseEvent& event) {
  if (event.type == EventEnum::OnRoomCompleteShow) AudioManager::PauseAllMusic();  // the end of the show lets it go on
  bool wallpaper = event.type == EventEnum::OnRoomCompleteItemDrop && !event.datas.empty() && std::any_cast<bool>(event.datas[0]);
  for (const EventSound& row : kSounds)
    if (event.type == row.event) AudioManager::PlaySound(wallpaper ? "sfx_room_decor_selectedwall" : row.sound);
}

}  // namespace Vantrel
