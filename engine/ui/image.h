// A picture in its node's rectangle. One with borders is stretched between them. Without a picture: a plain coloured box.
#pragma once

#include "engine/base/describe.h"
#include "engine/graphics/material.h"
#include "engine/graphics/picture.h"
#include "engine/scene/component.h"
#include "engine/ui/measured.h"
#include "engine/ui/pointer.h"

namespace engine {

ENUM(Fill, None, LeftToRight, RightToLeft, Upward, Downward, Clockwise, CounterClockwise);

class Image : public Component, public Measured, public RayTarget {
  DESCRIBED(Image, Component);
  FIELD(Picture, picture);
  FIELD(Colour, colour);
  FIELD(bool, tiled);                // repeated at its own size instead of stretched
  FIELD(bool, keepAspect);           // as large as it fits, in the middle
  FIELD(Fill, fill);                 // shows only the share `amount` of it, from that side or round from the top
  FIELD(float, amount, 1);
  FIELD(bool, takesTaps, true);      // false: taps go through to what lies below
  FIELD(Ref<Material>, material);    // empty: plain

 public:
  Picture instead;                   // drawn in place of `picture` while it is set, such as a pressed button

  void SetNativeSize();              // the node takes the picture's own size
  void Draw(Painter& painter) override;
  Vec2 PreferredSize(float availableWidth) override;
  bool CatchesRays() const override { return takesTaps; }
};

}  // namespace engine
