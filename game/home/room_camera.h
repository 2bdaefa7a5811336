// How the player looks at a room. It lies below this component's node, behind all windows, and moves and grows there while the
// windows stay. Its units are hundredths of those that the camera counts in.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace Vantrel {
using namespace engine;

// The plane on which rooms are drawn: as much of it as the screen's shape allows is always seen.
inline constexpr float kDesignWidth = 1625, kDesignHeight = 966;

class RoomCamera : public Component {
 public:
  static Ref<RoomCamera> Get();    // made when it is first asked for

  static constexpr float kUnit = 100;
  Vec2 position;                   // of the middle of the screen
  float orthographicSize = 4.82f;  // from there to its upper edge
  float aspect() const;
  float FittedSize() const;        // at which the room fills the screen both ways; the longer way it is cut

  void LookAt(Vec2 point, float size, float seconds);
  void Reset();
  Vec2 ScreenToWorld(Vec2 pixel) const;
  void Place();                    // at once what each frame does

  void OnLateFrame() override { Place(); }

 private:
  float fitted_ = 0;               // when it was placed: a window of another shape shows the same part
  Ref<Tween> moving_, growing_;
};

}  // namespace Vantrel
