// Plays a character: one clip at a time, with what follows on its end.
//
//   guest->Play("signal", false, [this] { guest->PlayLoop("idle"); });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/animation/skeleton_graphic.h"

namespace Vantrel {
using namespace engine;

class SkeletonController : public Component {
  DESCRIBED(SkeletonController, Component);

 public:
  using Call = std::function<void()>;

  // Whether it has started. The callback comes once: after `duration` seconds of real time when there are some, else at the end
  // of the clip's first round, or at once when it can't be played.
  bool Play(const std::string& animationName, bool loop = false, Call callback = nullptr, float duration = 0, float timeScale = 1);
  bool PlayOnece(const std::string& animationName) { return Play(animationName); }
  bool PlayLoop(const std::string& animationName) { return Play(animationName, true); }
  bool HasAnimation(const std::string& animationName) const;
  void Pause();
  void Resume();

  void SetSkin(const std::string& skinName);
  void FlipX(bool isFlipX);          // true: it looks right
  bool IsOrientationLeft() const;
  void SetHotEffect();               // it glows, and back
  void SetNormalEffect();

  // Keeps a node on a bone until ResetData. What it carries can lie a little off the hand, mirrored with the character.
  void SyncPos(const Ref<Node>& gameTrs, const std::string& boneName);
  void SetLeftOffset(Vec2 offset) { LeftOffset = offset; }
  void SetRightOffset(Vec2 offset) { RightOffset = offset; }
  void SetFoodOffset(Vec2 offset) { FoodOffset = offset; }
  void ResetData();                  // before its node is used for somebody else; skin and colour stay

  void OnCreate() override { Init(); }

  Ref<SkeletonGraphic> skeletonGraphic;
  Vec3 LeftOffset, RightOffset, FoodOffset;

 private:
  struct Follower {
    Weak<Node> node;
    std::string bone;
  };
  void Init();  // also before its node was ever shown
  bool PlayAni(const std::string& animationName, bool loop, float timeScale);
  void MoveFollowers();

  bool isInited_ = false;
  Ref<SkeletonEntry> playing_;
  std::vector<Follower> followers_;
  Ref<Material> ownMaterial_, hotMaterial_;
};

}  // namespace Vantrel
