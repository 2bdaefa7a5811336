// Where guests are served outside their rooms: the desk, seats, photographs, parking, prayers, machines.
#pragma once

#include <vector>

#include "game/level/facilities/facility.h"

namespace Vantrel {

class Guest;

class HotelReceptionComponent : public HotelBaseComponent {
  DESCRIBED(HotelReceptionComponent, HotelBaseComponent);

 public:
  HotelReceptionComponent() { CType = eHotelComponentType::Reception; }

 protected:
  eCanWorkReason CheckCanWork(const Ref<Employee>& worker) override;
  void WorkDone() override;
};

class HotelRestZoneComponent : public HotelBaseComponent {  // a seat for one special guest
  DESCRIBED(HotelRestZoneComponent, HotelBaseComponent);

 public:
  HotelRestZoneComponent() { CType = eHotelComponentType::RestZone; }
  void SetGuest(const Ref<Guest>& guest) { theGuest_ = guest; }
  void Reset() override;
  eCanWorkReason CanWork(const Ref<Employee>& worker) override;
  bool ServesFromAfar() const override { return true; }

 protected:
  void WorkStart(const Ref<Employee>& worker) override;

 private:
  Ref<Guest> theGuest_;
};

// Gives the special service that its row names: the first who has called is served first.
class HotelGuestComponent : public HotelBaseComponent {
  DESCRIBED(HotelGuestComponent, HotelBaseComponent);

 public:
  HotelGuestComponent() { CType = eHotelComponentType::GuestService; }
  SpecialServiceType ServiceType = SpecialServiceType::None;  // set before Init
  bool TryAddGuest(const Ref<Guest>& guest);                  // false: it calls for nothing
  bool RemoveGuest(const Ref<Guest>& guest);
  void OpenCarGate(float delayCloseTime);                     // for at least so many seconds
  void AddPrayGuest(const Ref<Guest>& guest);                 // after check-out, in its turn

  void Tick(float seconds) override;
  void Reset() override;
  void Pause() override;
  void Resume() override;
  void PlayEmployeeWork(const Ref<Employee>& worker) override;
  bool ServesFromAfar() const override { return true; }

 protected:
  void OnInitData(const Ref<Node>& look, const Ref<Node>& lookBehind) override;
  eCanWorkReason CheckCanWork(const Ref<Employee>& worker) override;
  void WorkStart(const Ref<Employee>& worker) override;
  void WorkDone() override;

 private:
  Ref<Guest> FirstCaller();
  void Flash(const Ref<Guest>& guest);
  void SetGate(bool open);
  void Pray(const Ref<Guest>& guest);
  void DonePray(const Ref<Guest>& guest);

  std::vector<Ref<Guest>> guests_, waitToPray_;
  Ref<Guest> prays_;
  Ref<SkeletonController> witch_;
  Ref<Animator> gate_;
  Ref<Tween> prayer_;
  bool gateOpen_ = false;
  float gateStaysOpen_ = 0;
};

// Sells goods out of its places, until somebody refills it. Who stands first wants one of them, by chance.
class VendingMachineComponent : public HotelBaseComponent {
  DESCRIBED(VendingMachineComponent, HotelBaseComponent);

 public:
  VendingMachineComponent() { CType = eHotelComponentType::VendingMachine; }
  void AddGuest(const Ref<Guest>& guest);
  void RemoveGuest(const Ref<Guest>& guest);
  int GetRandomItem();                // what the guest wants now; 0: the machine has no places
  bool IsNoGuestNeedItemNow() const;  // what is wanted is sold out
  bool IsNeedSupply() const override;
  void ReceivedSupply() override;

  void Reset() override;
  eCanWorkReason CanWork(const Ref<Employee>& worker) override;

 protected:
  void OnInitData(const Ref<Node>& look, const Ref<Node>& lookBehind) override;
  void WorkDone() override;

 private:
  struct Place {
    int item;
    bool sold;
    Ref<Node> picture;
  };
  void SetSold(Place& place, bool sold);
  Place* Find(int item);
  std::vector<Place> places_;
  std::vector<Ref<Guest>> guests_;
  int wanted_ = 0;
};

class SupplyMachineComponent : public HotelBaseComponent {  // refills another
  DESCRIBED(SupplyMachineComponent, HotelBaseComponent);

 public:
  SupplyMachineComponent() { CType = eHotelComponentType::SupplyMachine; }
  void OnMapComponentsInited() override;

 protected:
  eCanWorkReason CheckCanWork(const Ref<Employee>& worker) override;
  void WorkDone() override;

 private:
  Ref<HotelBaseComponent> target_;
};

}  // namespace Vantrel
