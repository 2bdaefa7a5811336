// Looks around on a map: a finger drags it, two fingers or the wheel change its size.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace Vantrel {
using namespace engine;

class MapView : public Component, public PointerTarget, public RayTarget {
  DESCRIBED(MapView, Component);
  FIELD(float, largest, 1.5f);  // the smallest is the fitted one

 public:
  void LookAt(Vec2 point, float size);  // a point of the map, in the middle of the screen
  bool held = false;                     // stays as it is: taps are for what stands on it
  std::function<void(Vec2 screen)> pressed;  // tells where a finger came down
  std::function<void()> reshaped;            // while it is held: the window has another shape

  void OnFirstFrame() override;
  void OnFrame(float seconds) override;
  unsigned Handles() const override { return PointerDown | PointerUp | PointerScroll; }
  void OnPointer(PointerEvent& event) override;
  bool CatchesRays() const override { return true; }

 private:
  struct Finger {
    int id;
    Vec2 screen;  // pixels
    Vec2 under;   // the point of the map that it holds
  };
  float Smallest() const;
  float Allowed(float size) const;
  void Hold();                 // each finger takes the point that now lies under it
  void Follow(float seconds);  // what the fingers hold stays under them
  void Place(Vec2 position, float size);

  std::vector<Finger> fingers_;
  Vec2 speed_;                 // units a second, after a throw
  float wanted_ = 0;           // size to which the wheel turns it
  Vec2 wheelAt_;               // pixels
  float smallest_ = 0;         // in the last frame
};

// The size at which a screen shows the whole map. A long one shows the scenery beside it, too, a square one what is above and below.
float FittedSize(Vec2 map, Vec2 screen);

// How high the middle of a map stands on a screen that shows more than its height: a third of what is spare lies below it.
float Standing(Vec2 map, float size, Vec2 screen);

// Stays in a lower corner of the screen, however the map below it is looked at.
class ScreenCorner : public Component {
  DESCRIBED(ScreenCorner, Component);

 public:
  void OnFirstFrame() override;
  void OnLateFrame() override;

 private:
  Weak<Node> map_;
  Vec2 inside_;  // its middle, from that corner
};

}  // namespace Vantrel
