// Events that many folders tell or hear. All others stand in the folder that tells them: a new name here compiles half the game.
//
// The texts are what logs and data know them by; several end in a blank or are misspelt, and stay so.
#pragma once

#include <string>

#include "game/framework/events.h"

namespace engine {
struct PointerEvent;
struct Vec3;
}  // namespace engine

namespace Vantrel::EventEnum {

// clang-format off: one event a line

// The start
EVENT_AS(GDPR_ACCEPTED, "PRIVACY_ACCEPTED");
EVENT_AS(GDPR_REFUSED, "PRIVACY_REFUSED");
EVENT(ServerTimeInitialised);
EVENT(LOGIN_STATE_CHANGED);
EVENT(USER_GROUP_INIT_FINISHED);
EVENT(ACTIVITY_UPDATE);

// Levels and the hotel
EVENT(GAME_START);
EVENT(HOTEL_LEVEL_PASS, int);  // level id
EVENT(HOTEL_LEVEL_FAILD);
EVENT(HOTEL_LEFT);  // for the loading screen or the login

// What the player owns
EVENT(CHANGE_GOLD, int, int, int);  // world, coins now, change; 0: they have changed before, and are to be shown now
EVENT(CHANGE_DIAMOND, int, int);  // diamonds now, change or 0
EVENT(CHANGE_ENERGY, bool, int, int);  // unlimited, energy to be shown, change or 0
EVENT(CHANGE_ITEM, int, int, int);  // item id, new count, change or 0
EVENT(CHANGE_ITEM_USE, int);  // item id
EVENT(ENERGY_CHANGED, bool, int, int);  // unlimited, energy, change: the bar shows it
EVENT(STAR_CHANGED);
EVENT(HOTEL_SHOW_TIP, engine::Vec3, std::string);  // where, text
EVENT(HOTEL_CLAIM_REWARD);
EVENT_AS(OnUpdateCurrency, "HOME_OnUpdateCurrency");
EVENT_AS(ONBuyNodeSuccess, "HOME_ONBUYNODESUCCESS", int, int);  // room, node
EVENT_AS(OnDecorShowSelectPanel, "HOME_OnDecorShowSelectPanel");

// Presses that no window took
EVENT_AS(UIPointerUpEvent, "UI_POINTER_UP_EVENT", engine::PointerEvent);
EVENT_AS(UIClickEvent, "UI_CLICK_EVENT", engine::PointerEvent);
EVENT_AS(UIOnDragEvent, "UI_DRAG_EVENT", engine::PointerEvent);
EVENT_AS(UIEndDragEvent, "UI_END_DRAG_EVENT", engine::PointerEvent);

// clang-format on

}  // namespace Vantrel::EventEnum
