// The names by which the maker of map scenes (tools/hotel) and the level find each other.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

// What a path point is for: the child "CheckIn_15" of "KeyPoints" says that guests check in at point 15.
// clang-format off: what belongs together stands on one line
ENUM(eScenePointType, SpawnWaiter, SpawnReceptionist,
     CheckIn, CheckInQueue1, CheckInQueue2, CheckInQueue3, CheckInQueue4, CheckInQueueTarget,
     CheckOut, CheckOutQueue1, CheckOutQueue2, CheckOutQueue3, CheckOutQueue4, CheckOutQueueTarget,
     GuestEnter, GuestExit, GuestExitQueue1, GuestExitQueue2, GuestExitQueue3, GuestExitQueue4, GuestExitQueueTarget,
     SpecialServiceQueue1, SpecialServiceQueue2, SpecialServiceQueue3, SpecialServiceQueue4, SpecialServiceQueue5,
     SpecialServiceQueueTarget,
     GuestWaitTaxi, GuestWaitTaxiQueue1, GuestWaitTaxiQueue2, GuestWaitTaxiQueue3, GuestWaitTaxiQueue4, GuestWaitTaxiQueueTarget,
     TaxiEnter, TaxiMidPoint, TaxiExit,
     RestZone,
     CableEnter, CableStop, CableExit,
     CarEnter, CarStop, CarInside, CarOutside, CarExit,
     FountainQueue1, FountainQueue2, FountainQueue3, FountainQueue4, FountainQueue5,
     BackDoorIn, BackDoorOut,
     ElevatorUpEnter, ElevatorUpExit, ElevatorDownEnter, ElevatorDownExit,
     ReceptionCheck, ReceptionQueue1, ReceptionQueue2, ReceptionQueue3, ReceptionQueue4, ReceptionQueue5, ReceptionQueue6,
     ReceptionQueueTarget,
     SlotQueue1, SlotQueue2, SlotQueue3, SlotQueue4, SlotQueue5, SlotQueueTarget,
     StageQueue1, StageQueue2, StageQueue3, StageQueue4, StageQueue5, StageQueue6, StageQueueTarget,
     ElvatorDownPoint, ElvatorUpPoint, ElvatorInside1, ElvatorInside2, ElvatorInside3, ElvatorInside4, ElvatorInside5,
     LoverPoint1, LoverPoint2, MusicianPlayPoint,
     SouvenirQueue1, SouvenirQueue2, SouvenirQueue3, SouvenirQueue4, SouvenirQueue5, SouvenirQueueTarget);
// clang-format on

// What a layer is for, under "KeyLayers" in the same way: where a guest is drawn who is in a room.
ENUM(eSceneLayerType, RoomInside);

ENUM(eHotelComponentType, Tool, Room, Reception, GuestService, RestZone, Fountain, Stage, Slot, Musician, Lover, HotSpring,
     VendingMachine, SupplyMachine);

// Where a facility stands: a row of "responsearea" for each, which agrees with the map (the content check sees to it).
struct ResponseAreaConfig {
  DESCRIBED(ResponseAreaConfig);
  FIELD(int, Id);
  FIELD(std::string, HungNode);  // its node below "Hotel"
  FIELD(int, PathNode);          // the point from which staff work it
  FIELD(int, ToolID);
  FIELD(int, AreaSource);        // area that its goods come from; 0: none
  FIELD(int, DependOnArea);      // area that it belongs to; 0: none
  FIELD(int, ShadowNodeId);      // a second point, for a guest in a hot spring; 0: PathNode
};

bool ReadWhole(std::string_view text, int& number);  // a decimal integer and nothing else
// "CheckIn_15" and "15_50": what stands before and behind the first "_".
std::pair<std::string_view, std::string_view> SplitName(std::string_view name);

}  // namespace Vantrel
