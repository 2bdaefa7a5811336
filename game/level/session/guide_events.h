// What happens in a level, for the guides that wait for it. The numbers are those of the guides' table.
#pragma once

#include "engine/base/describe.h"
#include "game/framework/events.h"

namespace Vantrel {
using namespace engine;

// clang-format off: a number each, counted from 0
ENUM(HotelGGEventTypeEnum, None, LevelStart, TouchAny, TouchHole, Immediately, WorkDone, TouchArea, HadSome, GuideFinished,
     ArrivedCheckin, Checkin, ChooseRoom, ArrivedCheckout, Checkout, WaitForSecondsEnd, DropItem, DropLeft, DropRight,
     WaiterArrival, CallRoomService, GuestArriveFountain, GuestArrivePark, FinishPark, GoldOrder, CallSlotService,
     ManagerArrival, LoverCallService, LevelRushOrder, CallVendorService, RingTurnsRed);
// clang-format on

namespace EventEnum {
// clang-format off: one event a line
EVENT(HOTEL_GAMEGUIDE_START, int);  // guide id
EVENT(HOTEL_GAMEGUIDE_END, int);  // guide id
EVENT(GUIDE_GAME_EVENT, HotelGGEventTypeEnum, int, std::function<void()>);  // what, its parameter, what follows
// clang-format on
}  // namespace EventEnum

void TellGuide(HotelGGEventTypeEnum what, int id = 0);  // id: of the guest, item, place or level that it happened to

}  // namespace Vantrel
