#include "game/level/scene/moving_look.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/scene/component_class.h"
#include "game/level/hotel.h"
#include "game/level/staff/waiter.h"
#include "game/level/walk/key_points.h"
#include "game/level/walk/point_graph.h"

namespace Vantrel {

COMPONENT(MovingLook);
COMPONENT(LiftCars);

void MovingLook::OnFrame(float seconds) {
  constexpr float kSoft = 0.1f;   // a frame may bring nothing
  constexpr float kCreeps = 12;  // units a second: its last inch before a stop takes long
  const Vec2 before = std::exchange(place_, node->position);
  still_ = (Vec2(node->position) - before).Length() <= kCreeps * seconds ? still_ + seconds : 0;
  if (bool moves = still_ < kSoft; moves != std::exchange(moves_, moves))
    if (Ref<Animator> animator = node->Get<Animator>()) animator->Play(moves ? "go" : "stop");
}

void LiftCars::OnFirstFrame() {
  Ref<Node> map = node->Parent();
  Ref<PointNodeParent> path = map->Find<PointNodeParent>("Path");
  if (!path) return;  // nobody walks here
  riders_ = path->GetLayer(order);
  KeyPoints roles = ReadKeyPoints(map->Find("KeyPoints"));
  for (eScenePointType entry : {eScenePointType::ElevatorUpEnter, eScenePointType::ElevatorDownEnter})
    if (const int* point = roles.Find(entry)) entries_.push_back(path->GetNodePosById(*point));
  cars_ = {node->Find("Car")};
}

void LiftCars::OnLateFrame() {
  if (!riders_) return;
  std::size_t used = 0;
  for (Vec2 entry : entries_) {
    bool waits = true;
    auto carry = [&](const Ref<Node>& rider) {
      if (!rider || std::abs(rider->position.x - entry.x) > 1) return;  // gone, or stands elsewhere in the same layer
      PutCar(used++, Vec2(rider->position));
      waits = false;
    };
    for (const Ref<Node>& rider : riders_->Children()) carry(rider);
    for (const Ref<Employee>& staff : std::initializer_list<Ref<Employee>>{TheHotel().waiter, TheHotel().receptionist})
      if (staff && staff->SortingOrder() == order + 1) carry(staff->node);  // they are drawn in front of guests
    if (waits) PutCar(used++, entry);
  }
  for (std::size_t i = used; i < cars_.size(); ++i) cars_[i]->SetActive(false);
}

void LiftCars::PutCar(std::size_t which, Vec2 place) {
  if (which == cars_.size()) cars_.push_back(cars_[0]->Clone(node));
  cars_[which]->position = place;
  cars_[which]->SetActive(true);
}

}  // namespace Vantrel
