// How much love the couples of this level have felt. Each step of the bar pays into the level's objective.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "game/framework/events.h"

namespace Vantrel {
using namespace engine;

class UILoveProgressbarController : public Component {
  DESCRIBED(UILoveProgressbarController, Component);

 public:
  static Ref<UILoveProgressbarController> Create(const Ref<Node>& parent);  // empty: its template is missing
  void StandLeft();  // in place of right
  void LieBelow();
  Ref<Node> Heart() const { return heart_; }  // where hearts fly to
  void AddLoveValue(int value);
  void OnCreate() override;

 private:
  struct Step {
    int needs, pays;
    bool paid = false;
    Ref<Node> place, full, empty;
  };
  void PayReached();
  void FlyTo(const Ref<Node>& from, int flights, std::function<void()> landed);

  std::vector<Step> steps_;
  int love_ = 0, most_ = 0;
  Ref<Slider> bar_;
  Ref<Node> heart_;
  EventListeners events_;
};

}  // namespace Vantrel
