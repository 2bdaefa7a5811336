// Staff: the waiter carries things and cleans, the receptionist checks guests in and out, the musician plays for lovers.
#pragma once

#include <array>

#include "game/level/session/level_items.h"
#include "game/level/walk/character.h"
#include "game/world/employee_type.h"

namespace Vantrel {

class WorkContainer;

ENUM(ThinkType, Busy, InAutoProduction, NeedGoods, NeedService);
ENUM(EffectType, Accelerate);
ENUM(HandType, LeftHand, RithtHand, AnyOne);

class Employee : public Character {
  DESCRIBED(Employee, Character);

 public:
  EmployeeType EType = EmployeeType::WAITER;
  Ref<WorkContainer> Work;   // its errands; the musician has none
  bool IsInService = false;  // drives a guest's car, and starts no errand

  void Init() override;
  void ReSetGameInfo(bool resetLocalPosition = false) override;
  // What is in its head: why it can't do what it was sent for. The call comes once, after a second or its doubt's end.
  void ShowThink(ThinkType type, const HotelItem& item = nullptr, float showTime = 1, Call callback = nullptr,
                 const HotelServiceData* service = nullptr);
  void HideThink();
  void ShowEffect(EffectType type, bool shown = true);

  // What it carries; only the waiter does.
  virtual HotelItem GetItem(int /*itemId*/) const { return nullptr; }
  bool HaveItem(int itemId) const { return GetItem(itemId) != nullptr; }
  virtual bool UseItem(int /*itemId*/) { return false; }
};

class Receptionist : public Employee {
  DESCRIBED(Receptionist, Employee);

 public:
  void Init() override;
  void ReviseOrientation() override;
};

class Musician : public Employee {
  DESCRIBED(Musician, Employee);

 public:
  void Init() override;
  void Idle();
  void Perform();
  void SetVisible(bool visible);
};

class Waiter : public Employee {
  DESCRIBED(Waiter, Employee);

 public:
  void Init() override;
  HotelItem LeftWorkGoods, RightWorkGoods;
  int TakeGoodsCount() const { return !!LeftWorkGoods + !!RightWorkGoods; }
  bool IsFullGoods() const { return TakeGoodsCount() == 2; }
  bool TakeItem(const HotelItem& item);  // into the first free hand, the left one first
  void ThrowItem(HandType hand);
  HotelItem GetItem(int itemId) const override;
  bool UseItem(int itemId) override;
};

}  // namespace Vantrel
