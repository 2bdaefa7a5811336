// How guests come and go where there is no door: taxi, their own car, lift, cable car.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class Character;
class Employee;
class Guest;

class HotelTaxi : public Component {
  DESCRIBED(HotelTaxi, Component);

 public:
  static void ClearWaitTaxiGuestList();
  static void OnGuestArrivedTaxiStopPoint(const Ref<Guest>& guest);  // one comes for it, in its turn
  void SetPaused(bool paused);
};

class HotelCar : public Component {
  DESCRIBED(HotelCar, Component);

 public:
  std::string AvatarName;
  Ref<Guest> Owner;
  Ref<Character> Driver;
  void GuestDrive(const Ref<Guest>& guest);
  void HandOver(const Ref<Employee>& employee);
  void Parked();
  void PlayMoveAnim();
  void PlayStopAnim();
  void SetPaused(bool paused);
  void SetCarSortingOrder();  // after its driver's
  void SetCarOrientation();
};

class HotelElevator : public Component {
  DESCRIBED(HotelElevator, Component);

 public:
  using Call = std::function<void()>;
  void ElevatorStart();
  void TryAddUpGuest(const Ref<Guest>& guest, Call then);
  void TryAddDownGuest(const Ref<Guest>& guest, Call then);
  void Tick(float seconds);
  void SetPaused(bool paused);
};

class HotelCableCar : public Component {
  DESCRIBED(HotelCableCar, Component);

 public:
  bool CanGetOnNow = false;
  void CableCarStart();
  void SetGuest(const Ref<Guest>& guest);
  void SetPaused(bool paused);
};

}  // namespace Vantrel
