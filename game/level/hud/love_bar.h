// The love bar, which rises while the staff serve couples. Each step that it reaches pays a reward: coins, likes etc., whatever the
// level's goal counts.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "game/framework/events.h"

namespace Vantrel {
using namespace engine;

class UILoveProgressbarController : public Component {
  DESCRIBED(UILoveProgressbarController, Component);

 public:
  // The bar stands at the right edge of the screen. Returns null if its template is missing.
  static Ref<UILoveProgressbarController> Create(const Ref<Node>& parent);
  void MoveToLeft();
  void LayInCorner();  // horizontally, in the lower left corner
  Ref<Node> Heart() const { return heart_; }  // the icon at the bar's end, where hearts fly to
  void AddLoveValue(int value);
  void OnCreate() override;

 private:
  struct Step {
    int neededLove;  // since the level's start
    int reward;
    Ref<Node> flightStart;  // rewards fly from here to the goal
    Ref<Node> rewardIcon, paidMark;  // shown before and after the step is reached
    bool isPaid = false;
  };
  void AddStep(int neededLove, int reward);
  void PayReachedSteps();
  void Pay(Step& step);

  std::vector<Step> steps_;
  int love_ = 0, maxLove_ = 0;
  Ref<Slider> bar_;
  Ref<Node> heart_;
  EventListeners events_;
};

}  // namespace Vantrel
