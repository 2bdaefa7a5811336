// What the lines of a hotel need of who stands in them. The level's guests are this, and much more.
#pragma once

#include <functional>

#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

ENUM(MapPointQueueType, None, CheckInQueue, CheckOutQueue, FeatureQueue, GuestExitQueue, GuestWaitTaxiQueue, FountainQueue,
     ReceptionCheckQueue, SlotQueue, StageQueue, SouvenirQueue);

ENUM(GuestServiceState, None, GoToCheckIn, WaitCheckIn, DoneCheckIn, LeaveRoom, WaitCheckOut, DoneCheckOut, InRoom, CallService,
     DoneService, CallFeatureService, DoneFeatureService, MissFeatureService, WaitingForPray, Exiting, ForceExiting, WaitTaxi,
     TakeTaxi, WaitCableCar, TakeCableCar, Exit, InRestZone, CallRestZoneService, DoneRestZoneService, NeedFountainCooling,
     DoneFountainCooling, ToParking, CallParkingService, DoneParkingService, DriveExit, ToWatchShow, WatchingShow, WatchedSow,
     CallSlotService, DoneSlotService, InLoverZone, CallLoverZoneService, DoneLoverZoneService, CallVendingService,
     DoneVendingService, MissVendingService);

class Guest : public Component {
  DESCRIBED(Guest, Component);

 public:
  int ID = 0;
  std::string AvatarName;
  int CurrentPoint = 0;  // the path point it stands on, or last came by
  GuestServiceState Status = GuestServiceState::None;
  MapPointQueueType InQueueTypeNow = MapPointQueueType::None;
  bool IsMoveing = false;

  virtual int SortingOrder() const = 0;
  virtual void SetSortingOrder(int order) = 0;
  virtual void Turn(bool needTurnRight) = 0;
  virtual std::string GetRunAniName() const = 0;
  virtual std::string GetIdleAniName() const = 0;
  virtual float MoveTimeScale() const = 0;
  virtual bool PlayAnimation(const std::string& animationName, bool loop, std::function<void()> callback, float duration,
                             float timeScale) = 0;
  // Walks straight to the neighbouring point. False: there is no such way, and neither call comes.
  virtual bool MoveTo(int pointFrom, int pointTo, std::function<void()> OnMoveStart, std::function<void()> OnMoveComplete) = 0;
};

}  // namespace Vantrel
