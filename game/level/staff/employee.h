// Staff: the waiter carries things and cleans, the receptionist checks guests in and out, the musician plays for lovers.
#pragma once

#include "game/level/session/level_items.h"
#include "game/level/walk/character.h"
#include "game/world/employee_type.h"

namespace Vantrel {

class WorkContainer;

ENUM(ThinkType, Busy, InAutoProduction, NeedGoods, NeedService);

class Employee : public Character {
  DESCRIBED(Employee, Character);

 public:
  EmployeeType EType = EmployeeType::WAITER;
  Ref<WorkContainer> Work;   // its errands; the musician has none
  bool IsInService = false;  // drives a guest's car, and starts no errand

  void Init() override;
  void OnFrame(float seconds) override;
  void ReSetGameInfo(bool resetLocalPosition = false) override;
  void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                       float timeScale = 1) override;
  std::string GetRunAniName() const override { return "run"; }
  float MoveTimeScale() const override { return CurrentSpeed / 200; }

  // What is in its head: why it can't do what it was sent for. The call comes once, when it has stopped wondering.
  void ShowThink(ThinkType type, const HotelItem& item = nullptr, Call callback = nullptr,
                 const HotelServiceData* service = nullptr);
  void HideThink();
  void ShowHaste(bool shown);  // a booster makes it faster

  // What it carries; only the waiter does.
  virtual HotelItem GetItem(int /*itemId*/) const { return nullptr; }
  virtual bool UseItem(int /*itemId*/) { return false; }
  static constexpr float kHandsOver = 0.28f;  // seconds until the guest has what it is given
  virtual void HandOver(const HotelItem& /*item*/, const Character& /*to*/) {}

 protected:
  void OnArrived(const Ref<HotelBaseComponent>& facility) override;
  float EscalatorPace() const override { return 1.5f; }
  int OrderAbovePoint() const override { return 1; }
  float Reach() const override { return 106; }
  virtual std::string GetDoubtAniName() const { return ""; }

 private:
  Ref<Node> haste_;  // the dust behind it; empty: it has its usual speed
};

class Receptionist : public Employee {
  DESCRIBED(Receptionist, Employee);

 public:
  void Init() override;
  void ReSetGameInfo(bool resetLocalPosition = false) override;
  void ReviseOrientation() override;
  std::string GetIdleAniName() const override { return "idle1"; }
};

class Musician : public Employee {
  DESCRIBED(Musician, Employee);

 public:
  void Init() override;
  void ReSetGameInfo(bool resetLocalPosition = false) override;
  void Idle();
  void Perform();
  void SetVisible(bool visible);

 protected:
  int OrderAbovePoint() const override { return 0; }
};

}  // namespace Vantrel
