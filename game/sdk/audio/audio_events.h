// What has a sound in HotelAudioModel.
#pragma once

#include "game/framework/events.h"

namespace Vantrel {

namespace EventEnum {
// clang-format off: one event a line
EVENT_AS(OnFlyStarAudio, "UI_OnFlyStar ");
EVENT_AS(OnFlyStarOverAudio, "UI_OnFlyStarOver ");
EVENT_AS(ONOpenSelectPanel, "HOME_ONOPENSELECTPANEL");
EVENT_AS(OnSelectComfirm, "HOME_OnSelectComfirm", bool);  // it is wallpaper
EVENT_AS(OnDecoSelectChange, "HOME_OnDecoSelectChange");
EVENT_AS(OnRoomClean, "HOME_OnRoomClean");
EVENT_AS(OnRoomCompleteShow, "HOME_OnRoomCompleteShow");
EVENT_AS(OnRoomCompleteItemDrop, "HOME_OnRoomCompleteItemDrop", bool);  // it is wallpaper
EVENT_AS(OnRoomCompleteFlashLight, "HOME_OnRoomCompleteFlashLight");
EVENT_AS(OnFlyReputationExp, "Home_OnFlyReputationExp");
EVENT_AS(OnFlyReputationExpAttach, "Home_OnFlyReputationExpAttach");
// clang-format on
}  // namespace EventEnum

}  // namespace Vantrel
