// Everybody who stands and walks on a hotel's points: guests and staff.
//
//   waiter->MoveTo(room, [=] { Clean(room); });
//
// A walk goes from point to point. Who arrives at one takes its layer, so that it is drawn in front of what lies behind it.
#pragma once

#include <functional>
#include <string>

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

  int ID = 0;              // of a guest; staff have none
  std::string AvatarName;
  int CurrentPoint = 0;    // that it stands on, or last came by; 0: none yet
  float InitialSpeed = 0, NormalSpeed = 0, TempSpeed = 0, CurrentSpeed = 0;  // map units a second
  MapPointQueueType InQueueTypeNow = MapPointQueueType::None;
  bool IsMoving = false;         // on a walk of any length
  bool IsOnEscalator = false;
  Ref<HotelCar> CarDriveNow;
  Ref<SkeletonController> body;  // plays it; on the child "Root"

  virtual void Init();
  virtual void Tick(float /*seconds*/) {}  // of level time

  // ---- speed
  void InitSpeed(float speed);
  void SetAndUseSpeed(SpeedType type, float speed);
  void UseSpeed(SpeedType type, float newTempSpeed = -1);
  virtual float MoveTimeScale() const { return CurrentSpeed / 85; }  // of its walking clip, so that the feet don't slide

  // ---- walks. The call comes on arrival, also when it is there already; a way that doesn't exist is logged, and `lost` comes.
  void MoveTo(int point, Call arrived, MapPointQueueType queue = MapPointQueueType::None, Call lost = nullptr);
  void MoveTo(eScenePointType keyPoint, Call arrived, bool ignoreQueue = false, Call lost = nullptr);
  void MoveTo(const Ref<HotelBaseComponent>& facility, Call arrived, Call lost = nullptr);
  // Straight to a point, as those in a line move up. False: there is no such point, and neither call comes.
  bool StepTo(int point, Call started, Call arrived);
  virtual void StopWalking();  // where it is; nobody is told
  virtual Ref<PointNode> SetPoint(int point, bool resetLocalPosition = true);  // puts it there at once
  int SortingOrder() const { return order_; }
  void SetSortingOrder(int order);
  virtual void Turn(bool needTurnRight);
  virtual void ReviseOrientation() {}  // faces what it stands at

  // ---- looks
  virtual std::string GetRunAniName() const { return "walk"; }
  virtual std::string GetIdleAniName() const { return "idle"; }
  virtual std::string GetWorkAniName() const { return "work"; }
  virtual std::string GetHappyAniName() const;
  virtual std::string GetAngryAniName() const { return "angry"; }
  // Of the general names "run", "idle" ... each makes its own. The call comes once: after `duration` seconds or the clip's end.
  virtual void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                               float timeScale = 1);
  bool PlayAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0, float timeScale = 1);
  const std::string& CurrentAnimation() const { return animation_; }

  // ---- time. Delayed calls pause and end with it.
  Ref<Tween> DelayedCall(float seconds, Call call);
  void KillAllDelayedCalls();
  bool IsPaused() const { return paused_; }
  void SetPaused(bool paused);
  virtual void StopAllAsyncAction();                          // walk, delayed calls and routines; it stands idle then
  virtual void ReSetGameInfo(bool resetLocalPosition = false);  // between levels

 protected:
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnSetPoint(const Ref<PointNode>& point);

 private:
  std::string animation_;
  int order_ = 0;
  bool paused_ = false;
};

}  // namespace Vantrel
