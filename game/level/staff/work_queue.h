// The errands of one member of the staff, in the order in which the player tapped. Each has its number over the thing to be done.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"
#include "game/framework/events.h"
#include "game/map/names.h"

namespace Vantrel {

class Employee;
class HotelBaseComponent;
class Waiter;
enum class eCanWorkReason : int;

class WorkContainer : public Component {
  DESCRIBED(WorkContainer, Component);

 public:
  static constexpr std::size_t MAX_WORK_COUNT = 9;

  struct Work {
    Ref<HotelBaseComponent> Target;
    bool IsDoing = false;  // it walks there, works, waits, or wonders why it can't
    bool Works = false;    // it has begun what it came for
  };
  using WorkRef = std::shared_ptr<Work>;

  void Init(const Ref<Employee>& employee);
  void Reset();
  bool CleanWork();  // drops all that waits but what it is on its way to; true: there was something
  const std::vector<WorkRef>& WorkList() const { return waiting_; }
  const WorkRef& CurWork() const { return current_; }

  void OnFrame(float seconds) override;
  void ForgetListeners() override { employee_ = nullptr, waiting_.clear(), current_ = nullptr; }

 private:
  void OnClick(const Ref<HotelBaseComponent>& facility);
  void OnWorkStart(const Ref<HotelBaseComponent>& facility);
  void OnWorkDone(const Ref<HotelBaseComponent>& facility);
  bool Accepts(HotelBaseComponent& facility) const;
  void Arrive();
  void TakeFrom(Waiter& waiter, HotelBaseComponent& facility);  // what it makes, or has it made
  void Do(HotelBaseComponent& facility);
  void SayWhyNot(HotelBaseComponent& facility, eCanWorkReason reason);
  void WaitForGuest();
  void End();
  void DropNextOnesAt(int point);
  void Number(const HotelBaseComponent* added = nullptr);

  Ref<Employee> employee_;
  EventListeners events_;
  std::vector<WorkRef> waiting_;  // the first one also while it walks there
  WorkRef current_;
  bool waitsForGuest_ = false;    // who takes his last steps to the desk
  int takesAt_ = 0;               // the point at which it waits for what is being made; 0: nowhere
};

}  // namespace Vantrel
