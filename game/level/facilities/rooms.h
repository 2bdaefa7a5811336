// Rooms, and the hot springs that some have.
#pragma once

#include "game/level/facilities/facility.h"

namespace Vantrel {

class Guest;
class HotSpringComponent;

ENUM(eRoomStatus, None, Free, Used, Help, Dirty);
ENUM(eHotSpringStatus, Free, Used, Help);

class RoomComponent : public HotelBaseComponent {
  DESCRIBED(RoomComponent, HotelBaseComponent);

 public:
  eRoomStatus Status = eRoomStatus::Free;
  Ref<Guest> SomeOne;                     // who has booked it
  Ref<HotSpringComponent> TheHotSpring;

  void SetStatus(eRoomStatus status);     // with its marks
  bool IsFree() const { return Status == eRoomStatus::Free; }
  void GuestIn(const Ref<Guest>& guest, bool isSetIn);
  void LeaveRoom();
  void CleanOver(float showAfter);        // clean again; its stars come so many seconds later
  void ShowCanUse();
  void HideCanUse();
  void GoToHotSpring();
  void OnIntoHotSpring();

  void Init(HotelComponentData data) override;
  bool OnBtnClick(bool doScale) override;
};

class HotSpringComponent : public HotelBaseComponent {
  DESCRIBED(HotSpringComponent, HotelBaseComponent);

 public:
  Ref<RoomComponent> TheRoom;
  Ref<Guest> TheGuest;
  eHotSpringStatus Status = eHotSpringStatus::Free;
  void BackToRoom();
  void Init(HotelComponentData data) override;
};

}  // namespace Vantrel
