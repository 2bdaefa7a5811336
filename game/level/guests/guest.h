// A visitor: comes, waits at the desk, sleeps, orders, pays and leaves, with a limited patience for each need.
//
// guest.cpp            its beginning, what it looks like, and its end
// guest_road.cpp       the way through the hotel, from the entrance to the exit
// guest_patience.cpp   how long it waits, and what happens then
// guest_orders.cpp     what it orders in its room, and what follows when it is served
// guest_scoring.cpp    what it pays and thinks of the service
// guest_visits.cpp     facilities that it visits on its way
#pragma once

#include <memory>
#include <vector>

#include "game/config/rows/level_rows.h"
#include "game/framework/events.h"
#include "game/level/guests/needs_indicator.h"
#include "game/level/session/level_items.h"
#include "game/level/walk/character.h"

namespace Vantrel {

class HotelGuestComponent;
class HotelRestZoneComponent;
class LoverComponent;
class RoomComponent;
class SlotComponent;
class VendingMachineComponent;
enum class eConditionType : int;

struct GeneratorRoomServiceInfo {  // an order that the generator has given to a guest
  int GeneratorId = 0, ServiceId = 0;
};

class Guest : public Character {
  DESCRIBED(Guest, Character);

 public:
  static constexpr int MaxPatience = 3;  // steps: green, yellow, red

  // ---- set by the level's window before Init
  std::shared_ptr<Config::HotelTimelineConfig> TimelineInfo;  // its own copy; empty for a special guest
  std::shared_ptr<Config::SpecialTimelineConfig> SpecialTimeline;
  bool IsDriveGuest = false;
  Ref<NeedsIndicator> Needs;

  // ---- what others read
  FIELD_WITH(NotStored, GuestServiceState, Status);
  const Config::GuestGroupConfig* GroupConfig = nullptr;
  HotelItem NeedServiceItem;                         // what it wants now, or
  std::shared_ptr<HotelServiceData> NeedServiceTool;
  FIELD_WITH(NotStored, int, AllServiceCount);       // orders in its room or seat
  FIELD_WITH(NotStored, int, CalledServiceCount);
  FIELD_WITH(NotStored, bool, IsAngry);
  bool IsNeedCheckIn = false, IsNeedCooling = false;
  bool IsHotSpringGuest = false, IsInHotSpring = false;
  Ref<HotelCar> GuestCar;

  bool IsSpecialGuest() const { return SpecialTimeline != nullptr; }
  bool IsRemainServices() const { return CalledServiceCount < AllServiceCount; }
  bool CanAcceptRoomServiceNow() const;
  bool IsExitHotelState() const;  // on its way out
  bool IsTimeStart() const { return waits_; }  // its patience runs
  Picture NeedsItemSprite() const { return Needs ? Needs->Thing() : Picture(); }

  // ---- the level's window and session
  void Init() override;
  void Tick(float seconds) override;
  void OnDestroy() override;
  void EnterHotel();
  void EnterToRestZone();
  void EnterToLoverZone();
  void ForceToExitPoint();         // sent out at the end of a level
  void ToExitPoint(bool isForce);
  void Exit();                     // it is gone
  void Hide();
  void Show();
  void Fade(bool isIn, float seconds = 0.25f);  // through a door, or into something that rides
  void UseMiniTimer(bool mini);    // it stands behind others at the desk
  void TriggerCallService() { callNow_ = true; }  // guides: its next order comes now
  void TriggerLeaveRoom();
  void ResetTimeAndSmile();        // a booster

  // ---- facilities
  void DoService();                // what it waits for has been done
  void GoToRoom(const Ref<RoomComponent>& room);
  void SetInRoom(const Ref<RoomComponent>& room);
  void AcceptRoomService(const GeneratorRoomServiceInfo& order);
  void SetCallRoomServiceAble(bool isAble);
  void AfterGeneratorService(bool isNoService);
  void CallSpecialService(int serviceId);
  void CallVendingService();
  void CallSlotService(const Ref<SlotComponent>& slot);
  void PlaySlot(float seconds);
  void Cooling(float seconds);
  void WatchingShow(float seconds);
  void HintStageRequest(const Picture& show);
  void TryShowBlessing(int type);  // 1 little luck, 2 great luck, 3 bad luck
  void SetLoverEffect(bool visible);
  void Carry(const Picture& thing);  // empty: nothing

  bool IsLeavingLine() const override;
  float MoveTimeScale() const override { return CurrentSpeed / 80; }
  std::string GetRunAniName() const override;
  std::string GetIdleAniName() const override;
  std::string GetHappyAniName() const override;
  std::string GetAngryAniName() const override;
  void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                       float timeScale = 1) override;

 protected:
  void OnHeld(bool paused) override;
  float StandUp() override;

 private:
  // guest.cpp
  void ReadTimeline();
  void JoinGroup(int groupId);
  void KeepLegsSeated(bool seated);

  // guest_road.cpp
  void ToCheckInPoint();
  void GoToCheckInPoint();
  void WaitCheckIn();
  void WalkToRoom();
  void InRoom(bool walksIn);
  void StepIn();   // through the door of its room, which begins to close
  void StepOut();  // or to open
  void Step(float from, float to, Call done);
  void LeaveRoom();
  void GoOutOfDoor();
  void GoToCheckOutPoint();
  void WaitCheckout();
  void DoCheckout();
  void AfterCheckout();
  void GotoTakeTaxi();
  void Leave();
  void OnEnterRoom(const Ref<Guest>& guest, const Ref<RoomComponent>& room);
  void OnIntoHotSpring(const Ref<Guest>& guest, const Ref<RoomComponent>& room);
  void OnBackFromHotSpring(const Ref<Guest>& guest, const Ref<RoomComponent>& room);

  // guest_patience.cpp
  void StartTime(const Picture& thing, float additionalSeconds);
  void StopTime();
  void ChangePatience(int step);
  void TickPatience(float seconds);
  float StepSeconds() const;
  void TimeOut();
  Call GiveUp();
  void Missed(int lostThing);
  void AskForARoom();

  // guest_orders.cpp
  void CallService(int orderId, GuestServiceState state, SpecialOrderType kind);
  void TickOrders(float seconds);
  void TickZone(float seconds, GuestServiceState calls);
  void TickRoom(float seconds);
  void Receive();
  void ServedInRoom();
  void ServedInRestZone();
  void ServedAtLoversTable();
  void OnRoomServiceGeneratorStop();

  // guest_scoring.cpp
  struct Bill {
    int price = 0, love = 0;
    bool match = false;  // it got the room that it wanted
  };
  void FinishService();
  Bill Settle();
  Bill BillOfLove() const;
  bool GotWantedRoom();
  void ShowPleasure(bool match, bool wasLevelRush);
  bool IsAtDesk() const { return Status == GuestServiceState::DoneCheckIn || Status == GuestServiceState::DoneCheckOut; }
  int PriceOf(const std::vector<int>& prices) const;
  const Config::HotelUpgradeConfig& WantedRoom() const;
  void ShowMoney(int money);
  void Fly(eConditionType what);
  void DrawEventOrders(bool onlyGold = false);
  bool CanShowSmile() const;
  void ShowPop(GuestPop pop, float place);

  // guest_visits.cpp
  bool CheckAndCallSpecialService(ServiceTriggerType when);
  bool CheckAndCallVendingService(ServiceTriggerType when);
  bool Visits(ServiceTriggerType when) { return CheckAndCallSpecialService(when) || CheckAndCallVendingService(when); }
  void GoOnAfter(ServiceTriggerType when);
  void AfterSpecialService();
  void AfterVendingService();
  void ToStage();
  void AfterShow();
  void Cheer();
  void PlaySlotTimeOut();
  void ToFountain();
  void DriveIn();
  void ToParkingPoint();
  void HandOverCar();
  void DriveExit();
  void MakeCar();

  EventListeners events_;
  Ref<RoomComponent> room_;
  Ref<Tween> steps_;                   // through the door of its room
  int roomLevel_ = 0;                  // of the room that it was given: it pays for that
  Ref<HotelRestZoneComponent> restZone_;
  Ref<LoverComponent> loverZone_;
  Ref<HotelGuestComponent> facility_;  // that serves it now, and the next two
  Ref<SlotComponent> slot_;
  Ref<VendingMachineComponent> machine_;

  // patience
  FIELD_WITH(NotStored, std::vector<float>, patience_);  // seconds of each step
  FIELD_WITH(NotStored, int, step_, MaxPatience);        // 0: its time is over
  FIELD_WITH(NotStored, float, stepTime_);               // seconds
  float extraTime_ = 0;                // seconds
  int lostSteps_ = 0;                  // in its whole stay: who lost none smiles in the end
  bool waits_ = false, mini_ = false;
  Ref<Tween> asksForRoom_;

  // orders
  std::vector<int> orders_;
  std::vector<float> orderTimes_;      // in its room: when each is due; in a seat: how long after the one before
  float zoneTime_ = 0;
  float restMin_ = 6, restMax_ = 7;    // seconds in the room of who orders nothing
  bool callNow_ = false, mayOrder_ = false;
  bool fromGuide_ = false;             // its room and its orders are its own, and nobody gives it others
  GeneratorRoomServiceInfo order_;
  bool hasOrder_ = false;
  Picture thing_;                      // as it lies in the scene
  bool isGold_ = false, isLevelRush_ = false, isEasterEgg_ = false;

  // visits
  std::vector<int> specialServices_;
  int visits_ = 0;                     // tool; 0: none
  ServiceTriggerType visitsWhen_ = ServiceTriggerType::None;
  SpecialServiceType visitKind_ = SpecialServiceType::None;
  int gamesLeft_ = 0;
  float playsFor_ = 0, heat_ = 0;      // seconds
  std::string carName_;
  bool leaving_ = false;               // by force
  bool sits_ = false;                  // and does so whatever else it does, until it walks
};

}  // namespace Vantrel
