// How guests come and go where there is no door: taxi, their own car, lift, cable car.
#pragma once

#include <functional>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/component.h"
#include "engine/scene/tween.h"

namespace Vantrel {
using namespace engine;

class Character;
class Employee;
class Guest;

// One comes for each guest at the stop, in their order: in, a moment for getting on, and out. The map's own is the pattern.
class HotelTaxi : public Component {
  DESCRIBED(HotelTaxi, Component);

 public:
  static void ClearWaitTaxiGuestList();
  static void OnGuestArrivedTaxiStopPoint(const Ref<Guest>& guest);
  void SetPaused(bool paused);
  void OnDestroy() override;

 private:
  static void ServeFirst();
  void Drive(const Ref<Guest>& guest);
  Ref<Guest> guest_;
  Ref<Tween> way_;
};

// Of a guest who comes by car. It takes the guest to the stop, is parked by the waiter, and is there again when the guest leaves.
class HotelCar : public Component {
  DESCRIBED(HotelCar, Component);

 public:
  Ref<Guest> Owner;
  Ref<Character> Driver;
  void GuestDrive(const Ref<Guest>& guest);
  void HandOver(const Ref<Employee>& employee);
  void Parked();                 // its driver comes back on foot
  void PlayMoveAnim();
  void PlayStopAnim();
  void SetPaused(bool paused);
  void SetCarSortingOrder();     // one canvas before its driver, one behind
  void SetCarOrientation();
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void TakeDriver(const Ref<Character>& driver);
  Ref<Canvas> front_, back_;
  int frontOrder_ = 1, backOrder_ = -1;
};

// Waits below until somebody wants to ride.
class HotelElevator : public Component {
  DESCRIBED(HotelElevator, Component);

 public:
  using Call = std::function<void()>;
  void ElevatorStart(const Ref<Animator>& doors);
  void TryAddUpGuest(const Ref<Guest>& guest, Call then);
  void TryAddDownGuest(const Ref<Guest>& guest, Call then);
  void Tick(float seconds);
  void SendAway();  // at a level's end: who rides or waits below is gone
  void SetPaused(bool paused);
  void OnDestroy() override;

 private:
  struct Rider {
    Ref<Guest> guest;
    Call then;
    bool inside = false;  // or on the way in
  };
  enum class At { Below, Moving, Above };
  void Ride(bool up, float seconds);
  void LetOut(int point);
  void Board(std::vector<Rider>& waiting);
  void ArriveAbove();
  void WalkIn(Rider& rider);
  void LeaveAbove();

  At at_ = At::Below;
  bool isOpen_ = false;         // above, and lets people in
  std::vector<Rider> riders_, waitBelow_, waitAbove_;
  std::vector<int> places_;     // inside
  Ref<Animator> doors_;
  Ref<Tween> step_;
  float waited_ = 0, silent_ = 0;
};

// Goes round and round; guests get on while it stands.
class HotelCableCar : public Component {
  DESCRIBED(HotelCableCar, Component);

 public:
  bool CanGetOnNow = false;
  void CableCarStart();
  void SetGuest(const Ref<Guest>& guest);
  void SetPaused(bool paused);
  void OnDestroy() override;

 private:
  void TakeWaiting();
  void LetOut();
  std::vector<Ref<Guest>> riders_;
  std::vector<Ref<Node>> seats_;
  Ref<Tween> round_;
};

}  // namespace Vantrel
