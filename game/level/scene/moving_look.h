// Looks of what moves people about a hotel.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

// Plays its Animator's clip "go" while its node moves and "stop" while it stands: legs trot, doors close.
class MovingLook : public Component {
  DESCRIBED(MovingLook, Component);

 public:
  void OnFrame(float seconds) override;

 private:
  Vec2 place_;
  bool moves_ = false;
  float still_ = 0;  // seconds
};

// Gives a car to everybody who rides an open lift, from one floor to the other, and has one waiting where people get on. Its child
// "Car" is one, measured from its rider's feet.
class LiftCars : public Component {
  DESCRIBED(LiftCars, Component);
  FIELD(int, order);  // of the layer in which riders are

 public:
  void OnFirstFrame() override;
  void OnLateFrame() override;

 private:
  void PutCar(std::size_t which, Vec2 place);

  std::vector<Vec2> entries_;    // up and down
  Ref<Node> riders_;             // that layer
  std::vector<Ref<Node>> cars_;
};

}  // namespace Vantrel
