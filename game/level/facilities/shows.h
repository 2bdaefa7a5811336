// Fun for guests: amusement machines, the stage, the fountain, the lovers' table and its musician.
#pragma once

#include <vector>

#include "game/level/facilities/facility.h"

namespace Vantrel {

class Guest;

ENUM(eSlotStatus, Free, Playing, Waiting);
ENUM(eStageStatus, None, Starting, InShowTime, NoShowTime);
ENUM(eFountainStatus, None, Starting, InCoolingService, NoCoolingService);

// One of several; its level says how many of them are open.
class BaseGroupComponent : public HotelBaseComponent {
  DESCRIBED(BaseGroupComponent, HotelBaseComponent);

 public:
  int NodeLevel = 0;  // its number, from the name of its node
  void Init(HotelComponentData data) override;
};

class SlotComponent : public BaseGroupComponent {
  DESCRIBED(SlotComponent, BaseGroupComponent);

 public:
  eSlotStatus Status = eSlotStatus::Free;
  void OnCallAgain();
  void OnGuestExit();
  void Init(HotelComponentData data) override;
};

class StageComponent : public HotelBaseComponent {
  DESCRIBED(StageComponent, HotelBaseComponent);

 public:
  eStageStatus Status = eStageStatus::None;
  bool TryAddGuest(const Ref<Guest>& guest);
  bool RemoveGuest(const Ref<Guest>& guest);
  Picture GetCurShowSprite(bool isByConfig) const;
  void Init(HotelComponentData data) override;
};

class FountainComponent : public HotelBaseComponent {
  DESCRIBED(FountainComponent, HotelBaseComponent);

 public:
  eFountainStatus Status = eFountainStatus::None;
  bool TryAddGuest(const Ref<Guest>& guest);
  bool RemoveGuest(const Ref<Guest>& guest);
  void Init(HotelComponentData data) override;
};

class MusicianComponent : public HotelBaseComponent {
  DESCRIBED(MusicianComponent, HotelBaseComponent);

 public:
  void BackToPlace();
  void Init(HotelComponentData data) override;
};

class LoverComponent : public HotelBaseComponent {
  DESCRIBED(LoverComponent, HotelBaseComponent);

 public:
  void SetGuest(const Ref<Guest>& guest);
  void OnGuestCallService();
  void SetItemOnTable(const Picture& item);
  void OnDoneService(const Ref<Guest>& guest);
  bool IsNeedMusicianNow();
  void OnCalledMusician(const Ref<MusicianComponent>& platform);
  void OnMusicianFinishedActing(const Ref<MusicianComponent>& platform);
  void Init(HotelComponentData data) override;
};

}  // namespace Vantrel
