// What the lines of a hotel need of who stands in them. The level's guests are this, and much more.
#pragma once

#include <functional>

#include "engine/base/describe.h"
#include "engine/scene/component.h"
#include "game/level/guests/guest_states.h"

namespace Vantrel {
using namespace engine;

class LineMember : public Component {
  DESCRIBED(LineMember, Component);

 public:
  int ID = 0;
  std::string AvatarName;
  int CurrentPoint = 0;  // the path point it stands on, or last came by
  GuestServiceState Status = GuestServiceState::None;
  MapPointQueueType InQueueTypeNow = MapPointQueueType::None;
  bool IsMoveing = false;

  virtual int SortingOrder() const = 0;
  virtual void SetSortingOrder(int order) = 0;
  virtual void Turn(bool needTurnRight) = 0;
  virtual std::string GetRunAniName() const = 0;
  virtual std::string GetIdleAniName() const = 0;
  virtual float MoveTimeScale() const = 0;
  virtual bool PlayAnimation(const std::string& animationName, bool loop, std::function<void()> callback, float duration,
                             float timeScale) = 0;
  // Walks straight to the neighbouring point. False: there is no such way, and neither call comes.
  virtual bool MoveTo(int pointFrom, int pointTo, std::function<void()> OnMoveStart, std::function<void()> OnMoveComplete) = 0;
};

}  // namespace Vantrel
