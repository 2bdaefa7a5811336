// What the characters of one family share: bones, slots and clips, and the skins that make them somebody. Read once from the
// folder's rig.json, animations.json, cast.json and skins/*.json (their format: content/art/characters/README.md).
//
// All is measured as in these files: pixels, y downwards, degrees clockwise. SkeletonGraphic turns it round when it draws.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/base/assets.h"
#include "engine/base/math.h"
#include "engine/graphics/picture.h"

namespace engine {

inline constexpr int kMostBones = 64, kMostSlots = 64;

// What clips do to a bone, and what they show in a slot.
struct Pose {
  enum { Turn, MoveX, MoveY, ShiftX, ShiftY, ScaleX, ScaleY, Values };
  std::array<std::array<float, 8>, kMostBones> bones;
  std::array<std::uint8_t, kMostSlots> variants;  // of SkeletonData::variants
};

class SkeletonData {
 public:
  using Files = std::function<Bytes(const std::string& name)>;
  explicit SkeletonData(const Files& files);                    // throws what is wrong, with the file's name
  static const SkeletonData* Load(std::string_view folder);     // nullptr with a log line when missing or damaged

  struct Bone {
    std::string name;
    int parent;    // -1: none; always one before it
    bool upright;  // takes only the place of its parent
  };
  struct Slot {
    std::string name;
    int bone;
  };
  struct Attachment {
    std::string name;  // of the picture
    Vec2 pivot;        // the picture's point that sits on the bone, from its upper left
    mutable Picture picture;
  };
  struct Rest {
    float x, y, turn = 0, scale = 1;
  };
  struct Skin {
    std::string name;
    float motion = 1;  // leg length against an adult's
    std::vector<Rest> bones;
    std::vector<Attachment> attachments;
    std::vector<std::int16_t> shown;   // attachment by slot and variant; -1: none
    std::vector<std::int16_t> clips;   // for each clip the one that it plays: walk@chef for walk
    mutable bool hasPictures = false;
  };
  struct Event {
    float time;
    std::string name;
  };
  struct Channel {
    std::uint8_t bone, value, values;  // `values` numbers from `value` on
    std::uint8_t depth;                // 0: keyed by the clip itself, 1: by the one underneath, ...
    int first, count;                  // segments of each value
  };
  struct SlotKeys {
    std::uint8_t slot, depth;
    int first, count;
  };
  struct Clip {
    std::string name;
    float length = 0;
    bool loop = false;
    int base = -1;                 // what plays underneath
    std::vector<int> chain;        // itself, the one underneath, ...
    int own = 0;                   // so many of them are this clip: walk@chef and walk
    std::vector<Channel> channels; // with those from underneath
    std::vector<SlotKeys> slots;
    std::vector<Event> events;
  };

  std::vector<Bone> bones;
  std::vector<Slot> slots;  // back to front
  std::vector<std::string> variants;
  std::vector<Clip> clips;
  std::vector<Skin> skins;

  static constexpr int kDefault = 0, kNone = 1;  // variants
  int FindBone(std::string_view name) const;     // -1 when there is none; so the others
  int FindSlot(std::string_view name) const;
  int FindVariant(std::string_view name) const;
  int FindClip(std::string_view name) const;
  const Skin* FindSkin(std::string_view name) const;

  void Clear(Pose& pose) const;  // all at rest
  // Adds what a clip keys at a time. A further layer brings only what the clip keys itself, nothing from underneath it.
  void Add(const Clip& clip, double time, bool loop, bool furtherLayer, Pose& pose) const;
  void Place(const Skin& skin, const Pose& pose, Affine* places) const;  // of each bone

 private:
  struct SlotKey {
    float time;
    std::uint8_t variant;
  };
  struct Reader;
  std::vector<Segment> segments_;
  std::vector<SlotKey> slotKeys_;
};

}  // namespace engine
