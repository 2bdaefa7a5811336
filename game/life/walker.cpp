#include "game/life/walker.h"

#include "game/level/walk/queue_points.h"

namespace Vantrel {

void Walker::SetSortingOrder(int order) {
  order_ = order;
  node->SetParent(path->GetLayer(order), false);
}

void Walker::Reach(const PointNode& point) {
  CurrentPoint = point.id;
  node->position = point.node->position;
  if (order_ != point.orderInLayer) SetSortingOrder(point.orderInLayer);
}

void Walker::Stand(int point) {
  way_.clear();
  if (Ref<PointNode> there = path->GetNodeByID(point)) Reach(*there);
  Loop(stands);
}

void Walker::SetOut(int point) {
  if (Arrived()) Loop(walks);
  way_ = point == CurrentPoint ? PointPath() : path->GetPath(CurrentPoint, point);
  if (way_.empty()) way_ = {path->GetNodeByID(point)};
  next_ = way_.size() > 1 ? 1 : 0;
  arrived_ = nullptr;
}

Routine<> Walker::Go(int point) {
  SetOut(point);
  co_await Until([this] { return Arrived(); });
}

bool Walker::MoveTo(int, int pointTo, std::function<void()> OnMoveStart, std::function<void()> OnMoveComplete) {
  SetOut(pointTo);
  OnMoveStart();
  arrived_ = std::move(OnMoveComplete);
  return true;
}

void Walker::OnFrame(float seconds) {
  float left = speed * seconds;
  while (!Arrived() && left > 0) {
    const PointNode& point = *way_[next_];
    Vec2 here = node->position, away = Vec2(point.node->position) - here;
    float distance = away.Length();
    if (std::abs(away.x) > 0.5f) Turn(away.x > 0);
    if (distance > left) {
      node->position = here + away * (left / distance);
      return;
    }
    left -= distance;
    Reach(point);
    ++next_;
    if (!Arrived()) continue;
    Loop(stands);
    if (HotelQueuePointManager::Instance().IsQueuePoint(CurrentPoint)) node->SetAsFirstSibling();  // others pass in front
    if (auto arrived = std::exchange(arrived_, nullptr)) arrived();
  }
}

void Walker::Carry(const std::string& goods) {
  body->skeletonGraphic->Carry("waiter_R_hand1", goods.empty() ? Picture() : Picture::Named(goods), 0.68f);
  walks = goods.empty() ? "run" : "onehand_run";
  stands = goods.empty() ? "idle" : "onehand";
  Loop(stands);
}

Routine<> Walker::Act(std::string clip) {
  auto ended = std::make_shared<bool>(false);
  body->Play(clip, false, [ended] { *ended = true; });
  co_await Until([ended] { return *ended; });
}

}  // namespace Vantrel
