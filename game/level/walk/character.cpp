#include "game/level/walk/character.h"

#include "engine/base/log.h"
#include "game/level/facilities/facility.h"
#include "game/level/facilities/vehicles.h"
#include "game/level/walk/ground.h"
#include "game/level/walk/queue_points.h"

namespace Vantrel {

constexpr float kTurnSeconds = 0.05f;  // before it sets out
constexpr float kHurry = 2;             // on the long way that only long screens see

static HotelQueuePointManager& Lines() { return HotelQueuePointManager::Instance(); }

void Character::Init() {
  Ref<Node> root = node->Find("Root");
  body = root ? root->GetOrAdd<SkeletonController>() : nullptr;
}

// ---- speed

void Character::InitSpeed(float speed) { InitialSpeed = NormalSpeed = TempSpeed = CurrentSpeed = speed; }

void Character::SetAndUseSpeed(SpeedType type, float speed) {
  (type == SpeedType::InitialSpeed ? InitialSpeed : type == SpeedType::NormalSpeed ? NormalSpeed : TempSpeed) = speed;
  CurrentSpeed = speed;
}

void Character::UseSpeed(SpeedType type, float newTempSpeed) {
  CurrentSpeed = type == SpeedType::InitialSpeed  ? InitialSpeed
                 : type == SpeedType::NormalSpeed ? NormalSpeed
                 : newTempSpeed >= 0              ? newTempSpeed
                                                  : TempSpeed;
}

// ---- walks

// Who handed something over from some steps away stands between two points.
bool Character::IsBetween(const PointNode& one, const PointNode& other) const {
  const Vec2 here = node->position, a = one.node->position, b = other.node->position;
  return (here - a).Length() + (b - here).Length() < (b - a).Length() + 1;
}

void Character::MoveTo(int point, Call arrived, MapPointQueueType queue, Call lost) {
  const Ground& ground = TheGround();
  PointPath way;
  if (!ground.path) return LogError("nobody can walk before a hotel is open");
  int from = CurrentPoint;
  if (next_ < way_.size()) {  // between two points: on to the next one, or back at once
    PointPath back = ground.path->GetPath(CurrentPoint, point), on = ground.path->GetPath(way_[next_]->id, point);
    way = on.size() > 1 && on[1]->id == CurrentPoint ? std::move(back) : std::move(on);
    from = 0;
  } else if (point == CurrentPoint) {
    if (Ref<PointNode> here = ground.path->GetNodeByID(point)) way = {here};
  } else {
    way = ground.path->GetPath(CurrentPoint, point);
  }
  if (way.empty()) {
    LogError("no way from point ", CurrentPoint, " to ", point, " for ", AvatarName, " ", ID);
    if (lost) lost();
    return;
  }
  if (InQueueTypeNow != MapPointQueueType::None) Lines().RemoveGuestFromQueue(InQueueTypeNow, this);
  if (from && way.size() > 1 && IsBetween(*way[0], *way[1])) way.erase(way.begin());
  target_ = nullptr;
  near_ = 0;
  stepsBackFrom_.reset();
  SetOut(std::move(way), std::move(arrived), queue);
}

void Character::MoveTo(eScenePointType keyPoint, Call arrived, bool ignoreQueue, Call lost) {
  int point = TheGround().PointOf(keyPoint);
  if (point < 0) {
    LogError(AvatarName, " ", ID, " can't go to ", NameOf(keyPoint), ": this hotel has no such point");
    if (lost) lost();
    return;
  }
  MoveTo(point, std::move(arrived), ignoreQueue ? MapPointQueueType::None : Lines().GetQueueTypeByKeyPoint(keyPoint),
         std::move(lost));
}

void Character::MoveTo(const Ref<HotelBaseComponent>& facility, Call arrived, Call lost) {
  MoveTo(facility->PointNodeID(), std::move(arrived), MapPointQueueType::None, std::move(lost));
  target_ = facility;
  near_ = facility->ServesFromAfar() ? Reach() : 0;
  if (near_ > 0 && way_.size() == 1) StepBack();
}

// The next point of the same floor on that side.
static Ref<PointNode> Beside(const PointNode& point, float side) {
  for (const Weak<PointNode>& next : point.connects) {
    const Vec2 way = Vec2(next->node->position) - Vec2(point.node->position);
    if (std::abs(way.y) <= 1 && way.x * side > 0) return next.Lock();
  }
  return nullptr;
}

// From somebody whom he stands too close to, if there is floor.
void Character::StepBack() {
  const Vec2 target = way_[0]->node->position, away = Vec2(node->position) - target;
  if (away.Length() > near_ * 0.9f) return;
  Ref<PointNode> back = Beside(*way_[0], away.x);
  while (back && std::abs(back->node->position.x - target.x) <= std::abs(away.x)) back = Beside(*back, away.x);
  if (!back) return;
  stepsBackFrom_ = target;
  way_ = {back};
}

void Character::SetOut(PointPath way, Call arrived, MapPointQueueType queue) {
  way_ = std::move(way);
  next_ = 0;
  arrived_ = std::move(arrived);
  queue_ = queue;
  if (!IsMoving) hesitates_ = std::max(kTurnSeconds, StandUp());
  IsMoving = true;
  Turn(way_[0]->node->position.x > node->position.x || (way_[0]->id == CurrentPoint && body && !body->IsOrientationLeft()));
}

void Character::MoveUpTo(int point) {
  Ref<PointNode> place = TheGround().path ? TheGround().path->GetNodeByID(point) : nullptr;
  if (!place) return;
  SetOut({place}, std::move(arrived_), MapPointQueueType::None);
}

void Character::StopWalking() {
  way_.clear();
  next_ = 0;
  arrived_ = nullptr;
  target_ = nullptr;
  IsMoving = rides_ = false;
}

// Who comes to its line goes straight to its place there.
bool Character::JoinLine(int next) {
  if (queue_ == MapPointQueueType::None) return false;
  MapPointQueueType queue = queue_;
  if (!Lines().IsPointInQueue(queue, next) && !Lines().IsPointInQueue(queue, CurrentPoint)) return false;
  QueuePointInfo* place = HotelQueuePointManager::IsWantMoveInQueue(queue) ? Lines().GetUseablePointFromQueueTail(queue)
                                                                           : Lines().GetUseablePointFromQueueHead(queue);
  Lines().SetGuestInQueue(queue, place->PointId, this);
  queue_ = MapPointQueueType::None;
  way_ = {TheGround().path->GetNodeByID(place->PointId)};
  next_ = 0;
  return true;
}

float Character::PaceTo(int next) const {
  const Ground& ground = TheGround();
  return ground.IsEscalator(CurrentPoint, next) ? EscalatorPace() : ground.LeadsOutside(CurrentPoint, next) ? kHurry : 1;
}

void Character::OnFrame(float seconds) {
  if (next_ >= way_.size() || paused_) return;
  if (next_ + 1 == way_.size() && queue_ == MapPointQueueType::None && Vec2(way_[next_]->node->position) == Vec2(node->position)) {
    Reach(*Ref(way_[next_]));
    return Arrive();  // it stood there already
  }
  if (hesitates_ > 0 && (hesitates_ -= seconds) > 0) return;
  if (queue_ != MapPointQueueType::None) JoinLine(way_[next_]->id);
  rides_ = TheGround().IsEscalator(CurrentPoint, way_[next_]->id);
  const float before = std::exchange(pace_, PaceTo(way_[next_]->id));
  if (std::string clip = rides_ ? GetIdleAniName() : GetRunAniName(); animation_ != clip || pace_ != before)
    ChangeAnimation(clip, true, nullptr, 0, rides_ ? 1 : MoveTimeScale() * pace_);
  for (float left = seconds; left > 0 && next_ < way_.size();) {
    if (queue_ != MapPointQueueType::None) JoinLine(way_[next_]->id);
    const Ref<PointNode> point = way_[next_];
    float speed = CurrentSpeed * PaceTo(point->id);
    Vec2 here = node->position, away = Vec2(point->node->position) - here;
    float distance = away.Length();
    if (std::abs(away.x) > 0.5f) Turn(away.x > 0);
    bool last = next_ + 1 == way_.size();
    const Vec2 rest = Vec2(way_.back()->node->position) - here;  // on the same floor he needn't come to the last point but one
    const bool isNearEnough =
        stepsBackFrom_ ? (here - *stepsBackFrom_).Length() >= near_ : rest.Length() <= near_ && (last || std::abs(rest.y) <= 1);
    if (near_ > 0 && isNearEnough) return Arrive();
    if (distance > speed * left) {
      node->position = here + away * (speed * left / distance);
      return;
    }
    if (speed > 0) left -= distance / speed;
    Reach(*point);
    ++next_;
    if (last) return Arrive();
  }
}

void Character::Reach(const PointNode& point) {
  CurrentPoint = point.id;
  node->position = point.node->position;
  SetSortingOrder(point.orderInLayer + OrderAbovePoint());
}

void Character::Arrive() {
  Call arrived = std::exchange(arrived_, nullptr);
  Ref<HotelBaseComponent> target = std::exchange(target_, nullptr);
  StopWalking();
  ChangeAnimation(GetIdleAniName());
  if (InQueueTypeNow != MapPointQueueType::None) {
    Turn(Lines().IsNeedTurn(InQueueTypeNow, CurrentPoint));
    node->SetAsFirstSibling();  // others pass in front of a line
  }
  if (arrived) arrived();
  OnArrived(target);
}

void Character::SetPoint(int point, bool resetLocalPosition) {
  StopWalking();
  CurrentPoint = point;
  Ref<PointNode> place = TheGround().path ? TheGround().path->GetNodeByID(point) : nullptr;
  if (!place) return;
  if (resetLocalPosition) node->position = place->node->position;
  SetSortingOrder(place->orderInLayer + OrderAbovePoint());
}

void Character::SetSortingOrder(int order) {
  order_ = order;
  Ref<Node> layer = TheGround().path->GetLayer(order);
  if (node->Parent() != layer) node->SetParent(layer, false);
  if (CarDriveNow) CarDriveNow->SetCarSortingOrder();
}

void Character::Turn(bool needTurnRight) {
  if (!body || body->IsOrientationLeft() != needTurnRight) return;
  body->FlipX(needTurnRight);
  if (CarDriveNow) CarDriveNow->SetCarOrientation();
}

// ---- looks

void Character::ChangeAnimation(const std::string& name, bool loop, Call callback, float duration, float timeScale) {
  PlayAnimation(name, loop, std::move(callback), duration, timeScale);
}

bool Character::PlayAnimation(const std::string& name, bool loop, Call callback, float duration, float timeScale) {
  animation_ = name;
  if (callback)  // the body may go on after its owner, in a pool
    callback = [self = Weak<Character>(this), callback = std::move(callback)] {
      if (self) callback();
    };
  if (body) return body->Play(name, loop, std::move(callback), duration, timeScale);
  if (callback) callback();
  return false;
}

// ---- time

Ref<Tween> Character::DelayedCall(float seconds, Call call) {
  std::erase_if(delays_, [](auto& delay) { return !delay; });
  delays_.push_back(Delay(this, seconds, std::move(call)));
  return delays_.back();
}

void Character::KillAllDelayedCalls() {
  for (const Ref<Tween>& delay : std::exchange(delays_, {}))
    if (delay) delay->Kill();
}

void Character::SetPaused(bool paused) {
  paused_ = paused;
  if (body) paused ? body->Pause() : body->Resume();
  for (const Ref<Tween>& delay : delays_)
    if (delay) paused ? delay->Pause() : delay->Play();
  OnHeld(paused);
}

void Character::StopAllAsyncAction() {
  StopWalking();
  KillAllDelayedCalls();
  StopAllRoutines();
  SetPaused(false);
  ChangeAnimation(GetIdleAniName());
}

void Character::ReSetGameInfo(bool resetLocalPosition) {
  if (CurrentPoint) SetPoint(CurrentPoint, resetLocalPosition);
  NormalSpeed = TempSpeed = CurrentSpeed = InitialSpeed;
}

}  // namespace Vantrel
