// A character: clips played over each other on a skeleton that wears a skin (docs/animation.md).
//
//   guest->Play("walk", true);
//   guest->Play("signal", false)->completed.Add([...] { guest->Play("idle", true); });
//
// Its clips go on when it is hidden: they carry the game's rules. Bones are worked out only when somebody asks for one or
// draws it.
#pragma once

#include <vector>

#include "engine/animation/playing.h"
#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/base/signal.h"
#include "engine/graphics/material.h"
#include "engine/graphics/picture.h"
#include "engine/scene/component.h"

namespace engine {

class SkeletonData;
struct Pose;

// One playing of a clip.
class SkeletonEntry final : public Object {
 public:
  const std::string clip;
  const bool loop;
  float speed = 1;
  float mix = 0;                       // seconds in which it takes over from the clip before it
  Signal<> completed;                  // at the end of each round
  Signal<const std::string&> event;    // one that the clip names
  double Seconds() const { return time_; }

 private:
  friend class SkeletonGraphic;
  SkeletonEntry(std::string_view clip, bool loop) : clip(clip), loop(loop) {}
  int index_ = 0;               // of the clip
  double time_ = 0;
  float mixed_ = 0;
  std::int64_t madeIn_ = 0;     // frame
  Ref<SkeletonEntry> before_;   // while it takes over
};

class SkeletonGraphic : public Component, public Playing {
  DESCRIBED(SkeletonGraphic, Component);
  FIELD(std::string, skeleton, "characters");  // the folder of its bones, clips and skins
  FIELD(std::string, skin);
  FIELD(std::string, clip);                    // what it plays until the first Play
  FIELD(bool, loop, true);
  FIELD(float, timeScale, 1);                  // 0 freezes it
  FIELD(float, scaleX, 1);                     // 1 looks left, -1 right
  FIELD(Colour, colour);

 public:
  Ref<Material> material;

  // From its start, over what lower tracks play. Empty, with a log line, when there is no such clip.
  Ref<SkeletonEntry> Play(std::string_view clip, bool loop, int track = 0);
  void Stop(int track);
  Ref<SkeletonEntry> Current(int track = 0) const;  // also when it has ended; empty: none
  bool HasClip(std::string_view clip) const;

  bool HasSkin(std::string_view skin) const;
  bool SetSkin(std::string_view skin);  // gives all slots back to the clips; false, with a log line, when there is none
  void SetSlot(std::string_view slot, std::string_view variant);  // whatever the clips say: luggage "none"; "" gives it back
  // Upright and over the character; no picture: nothing. It lies beside the bone's end, by as much as when looking right.
  void Carry(std::string_view bone, Picture picture, float scale = 1, Vec2 offset = {});

  int FindBone(std::string_view name) const;  // -1 when there is none
  Affine BonePlace(int bone) const;           // in the node's units
  Signal<> bonesMoved;                        // in each frame that is drawn: who follows a bone asks for its place then

  Box Bounds() const;  // of all that it shows now, in the node's units
  void FitToBounds();  // makes the node's rectangle as large

  void Check(std::vector<std::string>& wrong) const override;
  void Advance(float gameSeconds, float realSeconds) override;
  void OnFirstFrame() override;
  void OnLateFrame() override;
  void ForgetListeners() override { tracks_.clear(), bonesMoved.Clear(); }
  void Draw(Painter& painter) override;

 private:
  const SkeletonData* Data() const;
  bool MakePose() const;  // places_ and variants_ of now; false: there is nobody to pose
  void Add(const SkeletonEntry& entry, bool furtherLayer, Pose& pose) const;
  template <class F>
  void EachPicture(F show) const;

  std::vector<Ref<SkeletonEntry>> tracks_;
  struct Shown {
    int slot, variant;
  };
  std::vector<Shown> shown_;
  struct Carried {
    int bone;
    Picture picture;
    float scale;
    Vec2 offset;
  };
  std::vector<Carried> carried_;
  mutable const SkeletonData* data_ = nullptr;
  mutable bool posed_ = false;  // several ask in one frame: followers, cameras
  mutable std::vector<Affine> places_;
  mutable std::vector<std::uint8_t> variants_;
};

}  // namespace engine
