// The waiter has two hands. What they hold is what facilities and guests take from it.
#pragma once

#include "game/framework/events.h"
#include "game/level/staff/employee.h"

namespace Vantrel {

ENUM(HandType, LeftHand, RithtHand, AnyOne);

class Waiter : public Employee {
  DESCRIBED(Waiter, Employee);

 public:
  HotelItem LeftWorkGoods, RightWorkGoods;

  void Init() override;
  void ReSetGameInfo(bool resetLocalPosition = false) override;
  int TakeGoodsCount() const { return !!LeftWorkGoods + !!RightWorkGoods; }
  bool IsFullGoods() const { return TakeGoodsCount() == 2; }
  bool TakeItem(const HotelItem& item);  // into the first free hand, the left one first; false: there is none
  void ThrowItem(HandType hand);
  HotelItem GetItem(int itemId) const override;
  bool UseItem(int itemId) override;
  void HandOver(const HotelItem& item, const Character& to) override;

  std::string GetRunAniName() const override;
  std::string GetIdleAniName() const override;
  void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                       float timeScale = 1) override;

 protected:
  std::string GetDoubtAniName() const override;

 private:
  bool Gives() const { return CurrentAnimation().starts_with("give"); }
  void ShowHands();  // and how it stands and walks with them
  void ShowThrow(const HotelItem& item);
  void OnThrowGoods(EmployeeType staff, HandType hand, const HotelItem& item);
  HotelItem gives_;    // is no longer his, but still lies on his tray
  EventListeners events_;
};

}  // namespace Vantrel
