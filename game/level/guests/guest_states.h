// What a guest is doing, and what it can want. The numbers are those of the tables.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

// Its way through the hotel. What it waits for with a running timer begins with Wait or Call.
// clang-format off: what belongs together stands on one line
ENUM(GuestServiceState, None,
     GoToCheckIn, WaitCheckIn, DoneCheckIn, LeaveRoom, WaitCheckOut, DoneCheckOut,
     InRoom, CallService, DoneService,
     CallFeatureService, DoneFeatureService, MissFeatureService, WaitingForPray,
     Exiting, ForceExiting, WaitTaxi, TakeTaxi, WaitCableCar, TakeCableCar, Exit,
     InRestZone, CallRestZoneService, DoneRestZoneService,
     NeedFountainCooling, DoneFountainCooling,
     ToParking, CallParkingService, DoneParkingService, DriveExit,
     ToWatchShow, WatchingShow, WatchedSow,
     CallSlotService, DoneSlotService,
     InLoverZone, CallLoverZoneService, DoneLoverZoneService,
     CallVendingService, DoneVendingService, MissVendingService);
// clang-format on

ENUM(MapPointQueueType, None, CheckInQueue, CheckOutQueue, FeatureQueue, GuestExitQueue, GuestWaitTaxiQueue, FountainQueue,
     ReceptionCheckQueue, SlotQueue, StageQueue, SouvenirQueue);

ENUM(ServiceTriggerType, None, BeforeCheckIn, AfterCheckIn, BeforeCheckOut, AfterCheckOut);  // when it visits a facility

ENUM(SpecialServiceType, None, Taxi, CableCar, Headwear, Parking, Jetton, WatchShow, Photograph, MusicalShow, Pray);

ENUM(SpecialOrderType, None, ItemOrder, ServiceOrder);  // of a guest at the lovers' table

}  // namespace Vantrel
