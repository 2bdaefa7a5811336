// A switch: on or off, alone or one of a group.
//
//   Music size=91,46 + Image picture=toggle_track_off + Toggle mark=On
//     On stretch=0,0,0,0 + Image picture=toggle_track_on takesTaps=false
#pragma once

#include "engine/base/describe.h"
#include "engine/base/signal.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer.h"

namespace engine {

// Of its toggles one is on at the most, and none only when that is allowed.
class ToggleGroup : public Component {
  DESCRIBED(ToggleGroup, Component);
  FIELD(bool, allowsNone);
};

class Toggle : public Component, public PointerTarget, public RayTarget {
  DESCRIBED(Toggle, Component);
  FIELD(bool, on);                   // change it with Set: a plain write tells nobody
  FIELD(bool, interactable, true);  // false: grey, and taps end here
  FIELD(Ref<Node>, mark);            // shown while it is on
  FIELD(Ref<Node>, offMark);         // shown while it is off
  FIELD(Ref<ToggleGroup>, group);
  FIELD(Binding, onChange);

 public:
  Signal<bool> changed;

  void Set(bool value);              // tells its listeners when that is a change
  void SetQuietly(bool value);       // tells nobody; the others of its group go off as quietly
  void OnCreate() override { ShowMarks(); }
  void ForgetListeners() override { changed.Clear(); }
  void Surround(Painter& painter) override;
  unsigned Handles() const override { return PointerDown | PointerClick; }
  void OnPointer(PointerEvent& event) override;
  bool CatchesRays() const override { return true; }

 private:
  void Show(bool value);
  void ShowMarks();
  std::vector<Ref<Toggle>> Others() const;  // of its group
};

}  // namespace engine
