// The fixed roles of a map's path points and layers, and how a map scene names them.
#pragma once

#include "engine/base/describe.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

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

ENUM(eSceneLayerType, RoomInside);  // where a guest is drawn who is in a room

class PointNodeParent;

using KeyPoints = OrderedMap<eScenePointType, int>;  // the path point that has the role
using KeyLayers = OrderedMap<eSceneLayerType, int>;  // the sorting order of its layer

// Of the children of the map's "KeyPoints" and "KeyLayers": "CheckIn_15", "RoomInside_11". What is named wrongly is logged and
// left out.
KeyPoints ReadKeyPoints(const Ref<Node>& keyPoints);
KeyLayers ReadKeyLayers(const Ref<Node>& keyLayers, const PointNodeParent& graph);

bool ReadWhole(std::string_view text, int& number);  // a decimal integer and nothing else

}  // namespace Vantrel
