// Everybody who stands and walks on a hotel's points: guests and staff.
//
//   waiter->MoveTo(room, [=] { Clean(room); });
//
// A walk goes from point to point. Who arrives at one takes its layer, so that it is drawn in front of what lies behind it.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/tween.h"
#include "game/level/guests/guest_states.h"
#include "game/level/walk/point_graph.h"
#include "game/map/names.h"
#include "game/ui/skeleton_controller.h"

namespace Vantrel {

class HotelBaseComponent;
class HotelCar;

ENUM(SpeedType, InitialSpeed, NormalSpeed, TempSpeed);

class Character : public Component {
  DESCRIBED(Character, Component);

 public:
  using Call = std::function<void()>;

  FIELD_WITH(NotStored, int, ID);            // of a guest; staff have none
  FIELD_WITH(NotStored, std::string, AvatarName);
  FIELD_WITH(NotStored, int, CurrentPoint);  // that it stands on, or last came by; 0: none yet
  FIELD_WITH(NotStored, float, CurrentSpeed);  // map units a second
  float InitialSpeed = 0, NormalSpeed = 0, TempSpeed = 0;
  MapPointQueueType InQueueTypeNow = MapPointQueueType::None;
  bool IsMoving = false;         // on a walk of any length
  Ref<HotelCar> CarDriveNow;
  Ref<SkeletonController> body;  // on its child "Root"; empty: it has no looks

  virtual void Init();
  virtual void Tick(float /*seconds*/) {}  // of level time
  void OnFrame(float seconds) override;

  // ---- speed
  void InitSpeed(float speed);
  void SetAndUseSpeed(SpeedType type, float speed);
  void UseSpeed(SpeedType type, float newTempSpeed = -1);
  virtual float MoveTimeScale() const { return CurrentSpeed / 85; }  // of its walking clip, so that the feet don't slide

  // ---- walks. A new one takes the place of the old, whose calls never come. `arrived` comes also when it is there already;
  // `lost` when there is no way, which is logged.
  void MoveTo(int point, Call arrived = nullptr, MapPointQueueType queue = MapPointQueueType::None, Call lost = nullptr);
  void MoveTo(eScenePointType keyPoint, Call arrived = nullptr, bool ignoreQueue = false, Call lost = nullptr);
  void MoveTo(const Ref<HotelBaseComponent>& facility, Call arrived = nullptr, Call lost = nullptr);
  void MoveUpTo(int point);   // in its line; a walk into the line ends there, with its call
  void StopWalking();         // where it is
  virtual void SetPoint(int point, bool resetLocalPosition = true);  // puts it there at once
  int SortingOrder() const { return order_; }
  void SetSortingOrder(int order);
  void Turn(bool needTurnRight);
  virtual void ReviseOrientation() {}                // faces what it stands at
  virtual bool IsLeavingLine() const { return false; }  // served, and only on its way out: it doesn't move up

  // ---- looks
  virtual std::string GetRunAniName() const { return "walk"; }
  virtual std::string GetIdleAniName() const { return "idle"; }
  virtual std::string GetHappyAniName() const { return animation_ == "sit" ? "sit_happy" : "happy"; }
  virtual std::string GetAngryAniName() const { return "angry"; }
  // Of the general names "run" and "idle" each makes its own. The call comes once: after `duration` seconds or at the clip's end.
  virtual void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                               float timeScale = 1);
  bool PlayAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0, float timeScale = 1);
  const std::string& CurrentAnimation() const { return animation_; }

  // ---- time. What is to come later pauses and ends with it.
  Ref<Tween> DelayedCall(float seconds, Call call);
  void KillAllDelayedCalls();
  bool IsPaused() const { return paused_; }
  void SetPaused(bool paused);
  virtual void StopAllAsyncAction();  // walk, delayed calls and routines; it stands idle then
  virtual void ReSetGameInfo(bool resetLocalPosition = false);  // between levels

 protected:
  virtual void OnHeld(bool /*paused*/) {}  // by SetPaused
  virtual void OnArrived(const Ref<HotelBaseComponent>& /*facility*/) {}
  virtual float EscalatorPace() const { return 1.2f; }
  virtual int OrderAbovePoint() const { return 0; }
  virtual float Reach() const { return 0; }  // map units from which it hands things over
  virtual float StandUp() { return 0; }  // seconds that this takes, before a walk
  bool IsWalking() const { return IsMoving && !rides_; }

 private:
  bool IsBetween(const PointNode& one, const PointNode& other) const;
  float PaceTo(int next) const;
  void StepBack();
  void SetOut(PointPath way, Call arrived, MapPointQueueType queue);
  bool JoinLine(int next);  // true: it goes on to its place there
  void Reach(const PointNode& point);
  void Arrive();

  PointPath way_;
  std::size_t next_ = 0;  // of the way; at its end: it stands
  float pace_ = 1;       // at which its legs go
  float hesitates_ = 0;  // seconds in which it only turns
  float near_ = 0;  // stops so far from the last point
  std::optional<Vec2> stepsBackFrom_;  // until it is so far away
  MapPointQueueType queue_ = MapPointQueueType::None;  // the line that it wants to join
  Ref<HotelBaseComponent> target_;
  Call arrived_;
  std::vector<Ref<Tween>> delays_;
  std::string animation_;
  int order_ = 0;
  bool paused_ = false;
  bool rides_ = false;  // stands on an escalator, which moves it
};

}  // namespace Vantrel
