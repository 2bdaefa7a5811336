// A value between two ends, shown as a bar and, when it may be dragged, a knob. Also every progress bar.
//
//   Bar size=300,28 + Image picture=bar_track_m + Slider fill=Fill max=5
//     Fill + Image picture=bar_fill_m_leaf
#pragma once

#include <cmath>

#include "engine/base/describe.h"
#include "engine/base/signal.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

namespace engine {

class Slider : public LayoutControl, public PointerTarget {
  DESCRIBED(Slider, LayoutControl);
  FIELD(float, value);        // change it with Set; what is written beyond the ends shows as the end
  FIELD(float, min);
  FIELD(float, max, 1);
  FIELD(bool, whole);         // only whole numbers
  FIELD(Ref<Node>, fill);     // grows from the left with the value, from its picture's own borders to the whole width
  FIELD(Ref<Node>, knob);
  FIELD(bool, interactable);  // may be dragged

 public:
  Signal<float> changed;

  void Set(float value);      // within the ends; tells its listeners when that is a change
  float Share() const;        // 0 .. 1
  void Arrange() override;
  void ForgetListeners() override { changed.Clear(); }
  unsigned Handles() const override { return interactable ? PointerDown | PointerDrag : 0; }
  bool DragsAlong(Vec2 way) const override { return std::abs(way.x) >= std::abs(way.y); }  // else a list that it lies in
  void OnPointer(PointerEvent& event) override;

 private:
  float Ends() const;         // of the fill's picture, which it never gets shorter than
};

}  // namespace engine
