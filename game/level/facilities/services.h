// Where guests are served outside their rooms: the desk, seats, photographs, parking, prayers, machines.
#pragma once

#include <vector>

#include "game/level/facilities/facility.h"

namespace Vantrel {

class Guest;

class HotelReceptionComponent : public HotelBaseComponent {
  DESCRIBED(HotelReceptionComponent, HotelBaseComponent);

 public:
  void Init(HotelComponentData data) override;
};

class HotelRestZoneComponent : public HotelBaseComponent {  // a seat for one special guest
  DESCRIBED(HotelRestZoneComponent, HotelBaseComponent);

 public:
  void SetGuest(const Ref<Guest>& guest);
  void Init(HotelComponentData data) override;
};

class HotelGuestComponent : public HotelBaseComponent {  // gives the special service that its row names
  DESCRIBED(HotelGuestComponent, HotelBaseComponent);

 public:
  SpecialServiceType ServiceType = SpecialServiceType::None;
  void SetServiceType(int type);
  bool TryAddGuest(const Ref<Guest>& guest);
  bool RemoveGuest(const Ref<Guest>& guest);
  bool TryAddPrayGuest(const Ref<Guest>& guest);
  void OpenCarGate(float delayCloseTime);
  void Init(HotelComponentData data) override;
};

class VendingMachineComponent : public HotelBaseComponent {
  DESCRIBED(VendingMachineComponent, HotelBaseComponent);

 public:
  bool TryAddGuest(const Ref<Guest>& guest);
  bool RemoveGuest(const Ref<Guest>& guest);
  int GetRandomItem();                // what the guest wants; 0: it holds nothing
  bool IsNoGuestNeedItemNow() const;  // what is wanted is sold out
  bool IsNeedSupply() const override;
  void ReceivedSupply() override;
  void Init(HotelComponentData data) override;
};

class SupplyMachineComponent : public HotelBaseComponent {  // refills another
  DESCRIBED(SupplyMachineComponent, HotelBaseComponent);

 public:
  Ref<HotelBaseComponent> SupplyTarget;
  void Init(HotelComponentData data) override;
};

}  // namespace Vantrel
