// The errands of one member of the staff, in the order in which the player tapped.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class Employee;
class HotelBaseComponent;

class WorkContainer : public Component {
  DESCRIBED(WorkContainer, Component);

 public:
  static constexpr int kMostWorks = 9;

  struct Work {
    int Step = 0;  // its place in the queue, from 1
    Ref<HotelBaseComponent> Target;
    bool IsDoing = false;
  };

  void Init(const Ref<Employee>& employee);
  void Reset();
  bool CleanWork();  // drops all that waits; true: there was something
  const std::vector<std::shared_ptr<Work>>& WorkList() const { return works_; }
  const std::shared_ptr<Work>& CurWork() const { return current_; }

 private:
  std::vector<std::shared_ptr<Work>> works_;
  std::shared_ptr<Work> current_;
};

}  // namespace Vantrel
