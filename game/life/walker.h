// Somebody who stands and walks on a hotel's points.
#pragma once

#include <functional>

#include "game/level/walk/line_member.h"
#include "game/level/walk/point_graph.h"
#include "game/ui/skeleton_controller.h"

namespace Vantrel {

class Walker : public LineMember {
 public:
  Ref<PointNodeParent> path;
  Ref<SkeletonController> body;
  float speed = 80;                     // units a second; the feet don't slide at the skin's own
  std::string walks = "walk", stands = "idle";

  void Stand(int point);                // at once
  Routine<> Go(int point);
  bool Arrived() const { return next_ >= way_.size(); }
  void Carry(const std::string& goods);  // on its tray; "": nothing any more
  void Loop(const std::string& clip) { body->PlayLoop(clip); }
  Routine<> Act(std::string clip);      // once, to its end

  void OnFrame(float seconds) override;

  int SortingOrder() const override { return order_; }
  void SetSortingOrder(int order) override;
  void Turn(bool needTurnRight) override { body->FlipX(needTurnRight); }
  std::string GetRunAniName() const override { return walks; }
  std::string GetIdleAniName() const override { return stands; }
  float MoveTimeScale() const override { return 1; }
  bool PlayAnimation(const std::string& animationName, bool loop, std::function<void()> callback, float duration,
                     float timeScale) override {
    return body->Play(animationName, loop, std::move(callback), duration, timeScale);
  }
  bool MoveTo(int pointFrom, int pointTo, std::function<void()> OnMoveStart, std::function<void()> OnMoveComplete) override;

 private:
  void SetOut(int point);
  void Reach(const PointNode& point);
  PointPath way_;
  std::size_t next_ = 0;
  int order_ = 0;
  std::function<void()> arrived_;
};

}  // namespace Vantrel
