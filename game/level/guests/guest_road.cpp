// The way through the hotel: in, to the desk, to the room, back to the desk, and out.

#include "engine/base/log.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/nodes/node_utils.h"
#include "game/level/facilities/vehicles.h"
#include "game/level/guests/guest.h"
#include "game/level/hotel.h"
#include "game/level/level_events.h"
#include "game/level/scene/level_window.h"
#include "game/level/session/guide_events.h"
#include "game/level/session/level_session.h"
#include "game/level/walk/ground.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/world/hotel_utils.h"

namespace Vantrel {

using enum GuestServiceState;

constexpr float kHappySeconds = 3, kHeartSeconds = 2;
constexpr float kSill = 31;  // map units above the place before the door

static HotelLevelCollection& Level() { return *TheHotel().level; }
static eScenePointType Desk(eScenePointType own) { return Level().IsCheckInReception ? eScenePointType::ReceptionCheck : own; }

// ---- in

void Guest::EnterHotel() {
  Send(EventEnum::GUEST_ENTER, this);
  IsNeedCheckIn = true;
  IsNeedCooling = GroupConfig->HotDuration > 0;
  if (IsNeedCooling && body) body->SetHotEffect();
  if (IsDriveGuest) return DriveIn();
  SetPoint(TheGround().PointOf(eScenePointType::GuestEnter));
  auto enter = [this] { IsNeedCooling ? ToFountain() : ToCheckInPoint(); };
  if (TheHotel().elevator) TheHotel().elevator->TryAddUpGuest(this, enter);
  else enter();
}

void Guest::EnterToRestZone() {
  Send(EventEnum::GUEST_ENTER, this);
  Status = GoToCheckIn;
  restZone_ = RefCast<HotelRestZoneComponent>(TheHotel().map->GetComponentByAreaID(SpecialTimeline->Destination));
  if (!restZone_) return LogError("there is nowhere to rest at ", SpecialTimeline->Destination);
  int seat = TheGround().PointOf(eScenePointType::RestZone);  // staff stand beside it
  MoveTo(seat > 0 ? seat : restZone_->PointNodeID(), [this] {
    restZone_->SetGuest(this);
    Status = InRestZone;
    ChangeAnimation(SpecialTimeline->GuestAction);
    Turn(node->position.x < 0);
    Send(EventEnum::GUEST_ARRIVED_REST_ZONE, this);
  });
}

void Guest::EnterToLoverZone() {
  Send(EventEnum::GUEST_ENTER, this);
  Status = GoToCheckIn;
  loverZone_ = RefCast<LoverComponent>(TheHotel().map->GetComponentByAreaID(SpecialTimeline->Destination));
  if (!loverZone_) return LogError("there is no table for lovers at ", SpecialTimeline->Destination);
  SetLoverEffect(true);
  MoveTo(loverZone_, [this] {
    DelayedCall(kHeartSeconds, [this] { SetLoverEffect(false); });
    loverZone_->SetGuest(this);
  });
}

// ---- the desk

void Guest::ToCheckInPoint() {
  if (!Visits(ServiceTriggerType::BeforeCheckIn)) GoToCheckInPoint();
}

void Guest::GoToCheckInPoint() {
  Status = GoToCheckIn;
  MoveTo(Desk(eScenePointType::CheckIn), [this] { Level().OnGuestArrivedReception(this, GoToCheckIn); });
}

static float DeskPatience() {
  for (const Ref<HotelBaseComponent>& facility : TheHotel().map->HotelComponents)
    if (facility->CType == eHotelComponentType::Reception) return facility->Patience();
  return 0;
}

void Guest::WaitCheckIn() {
  Status = GuestServiceState::WaitCheckIn;
  AudioManager::PlaySound("sfx_Level_Order");
  DrawEventOrders();
  if (!fromGuide_) TimelineInfo->RoomType = Level().GetRecommendRoomType(TimelineInfo->RoomType);
  StartTime(Config::HotelConfigManager::Instance().GetToolsAreaIconById(TimelineInfo->RoomType), DeskPatience());
  TellGuide(HotelGGEventTypeEnum::ArrivedCheckin, ID);
}

void Guest::GoToRoom(const Ref<RoomComponent>& room) {
  room_ = room;
  roomLevel_ = room->Level();
  FinishService();
  Level().OnGuestLeaveReception(this);
  if (!Visits(ServiceTriggerType::AfterCheckIn)) WalkToRoom();
}

void Guest::WalkToRoom() {
  auto enter = [this] { InRoom(true); };
  if (room_) MoveTo(room_, enter, enter);  // nobody sees how, when there is no way
}

void Guest::SetInRoom(const Ref<RoomComponent>& room) {
  room_ = room;
  roomLevel_ = room->Level();
  InRoom(false);
}

// ---- the room

static int BehindTheDoor() { return TheHotel().map->GetKeyLayer(eSceneLayerType::RoomInside); }

// Over the sill, while the door opens or closes.
void Guest::Step(float from, float to, Call done) {
  auto rise = [this](float y) {
    if (body) body->node->position.y = y;
  };
  rise(from);
  steps_ = TweenValue<float>(this, [=] { return from; }, rise, to, RoomComponent::kDoorSeconds);
  steps_->OnDone(std::move(done));
}

void Guest::StepIn() {
  SetSortingOrder(BehindTheDoor());
  Step(0, kSill, [this] {
    if (room_ && room_->Status == eRoomStatus::Used) Hide();
  });
}

void Guest::StepOut() {
  Show();
  Step(kSill, 0, [this] {
    if (SortingOrder() != BehindTheDoor()) return;  // it has gone on
    SetSortingOrder(TheGround().path->GetNodeByID(CurrentPoint)->orderInLayer);
    if (!IsMoving) node->SetAsFirstSibling();  // others pass in front of it
  });
}

void Guest::InRoom(bool walksIn) {
  Status = GuestServiceState::InRoom;
  zoneTime_ = 0;
  AudioManager::PlaySound("sfx_Level_DoorClose");
  if (!IsHotSpringGuest) {  // who bathes goes on, past the closed door
    if (walksIn) {
      room_->LetIn();
      DelayedCall(RoomComponent::kDoorSeconds, [this] { StepIn(); });
    } else {
      SetSortingOrder(BehindTheDoor());
      Hide();
    }
    if (!AllServiceCount) {
      room_->ShowRest();
      AfterGeneratorService(true);
    }
    SetCallRoomServiceAble(true);
  }
  Send(EventEnum::GUEST_ENTER_ROOM, this, room_);
}

void Guest::OnEnterRoom(const Ref<Guest>& guest, const Ref<RoomComponent>& room) {
  if (guest == Ref(this) && IsHotSpringGuest) room->GoToHotSpring();
}
void Guest::OnIntoHotSpring(const Ref<Guest>& guest, const Ref<RoomComponent>& room) {
  if (guest != Ref(this)) return;
  IsInHotSpring = true;
  SetVisible(node->Find("Hot_Spring"), true);
  if (Needs) Needs->SetLowered(true);
  ChangeAnimation(GetIdleAniName());
  room->OnIntoHotSpring();
}
void Guest::OnBackFromHotSpring(const Ref<Guest>& guest, const Ref<RoomComponent>&) {
  if (guest == Ref(this)) GoOutOfDoor();
}

void Guest::TriggerLeaveRoom() {
  if (Status == GuestServiceState::InRoom) LeaveRoom();
}

void Guest::LeaveRoom() {
  if (Status != GuestServiceState::InRoom) return;
  if (!IsInHotSpring || !room_ || !room_->TheHotSpring) return GoOutOfDoor();
  IsInHotSpring = false;
  SetVisible(node->Find("Hot_Spring"), false);
  if (Needs) Needs->SetLowered(false);
  room_->TheHotSpring->BackToRoom();
}

void Guest::GoOutOfDoor() {
  if (SortingOrder() == BehindTheDoor()) StepOut();
  else SetPoint(CurrentPoint, false);  // from its bath, in the open
  if (Ref<RoomComponent> room = std::exchange(room_, nullptr)) {
    room->ShowRest(false);
    room->LeaveRoom();
  }
  Status = GuestServiceState::LeaveRoom;
  if (!Visits(ServiceTriggerType::BeforeCheckOut)) GoToCheckOutPoint();
}

// ---- the desk again

void Guest::GoToCheckOutPoint() {
  Status = GuestServiceState::LeaveRoom;
  MoveTo(Desk(eScenePointType::CheckOut), [this] { Level().OnGuestArrivedReception(this, GuestServiceState::LeaveRoom); });
}

void Guest::WaitCheckout() {
  Status = WaitCheckOut;
  DrawEventOrders();
  AudioManager::PlaySound("sfx_Level_Order");
  StartTime(HotelUtils::GetCurCheckoutCoin(), DeskPatience());
  if (Needs) Needs->Mark(GuestMark::Happy, CanShowSmile());
  TellGuide(HotelGGEventTypeEnum::ArrivedCheckout, ID);
}

void Guest::DoCheckout() {
  FinishService();
  Level().OnGuestLeaveReception(this);
  auto once = std::make_shared<bool>(false);  // when it has been happy, or after three seconds
  auto leave = [this, once] {
    if (!std::exchange(*once, true) && Status == DoneCheckOut) AfterCheckout();
  };
  ChangeAnimation("happy", false, leave);
  DelayedCall(kHappySeconds, leave);
  TellGuide(HotelGGEventTypeEnum::Checkout, ID);
}

void Guest::AfterCheckout() {
  if (Visits(ServiceTriggerType::AfterCheckOut)) return;
  Send(EventEnum::GUEST_FINISH, this);
  ToExitPoint(false);
}

// ---- out

void Guest::ToExitPoint(bool isForce) {
  if (leaving_) return;
  Status = isForce ? ForceExiting : Exiting;
  leaving_ = isForce;
  if (Needs) Needs->HideNeed();
  waits_ = false;
  if (restZone_) std::exchange(restZone_, nullptr)->SetGuest(nullptr);
  if (IsDriveGuest) return DriveExit();
  int exit = TheGround().PointOf(eScenePointType::GuestExit);
  if (CurrentPoint == exit) return Leave();
  auto leave = [this] { Leave(); };
  MoveTo(eScenePointType::GuestExit, leave, isForce || (!TheHotel().elevator && !TheHotel().cableCar), leave);
}

void Guest::Leave() {
  const Hotel& hotel = TheHotel();
  if (hotel.cableCar) {
    Status = WaitCableCar;
    if (hotel.cableCar->CanGetOnNow) hotel.cableCar->SetGuest(this);
  } else if (hotel.elevator) {
    hotel.elevator->TryAddDownGuest(this, [this] { Exit(); });
  } else {
    Exit();
  }
}

void Guest::GotoTakeTaxi() {
  if (!leaving_) Status = WaitTaxi;
  if (Needs) Needs->HideNeed();
  if (!TheHotel().taxi) return ToExitPoint(false);
  MoveTo(eScenePointType::GuestWaitTaxi, [this] { HotelTaxi::OnGuestArrivedTaxiStopPoint(this); }, false, [this] { Exit(); });
}

void Guest::ForceToExitPoint() {
  if (Needs) Needs->HideAll();
  if (IsExitHotelState()) return SetPaused(false);
  if (Status == ToParking || Status == CallParkingService) {
    SetPaused(false);
    return DriveExit();
  }
  StopAllAsyncAction();
  Show();
  Carry({});
  if (CurrentPoint) SetPoint(CurrentPoint, false);
  IsInHotSpring = false;
  InQueueTypeNow = MapPointQueueType::None;
  ToExitPoint(true);
}

}  // namespace Vantrel
