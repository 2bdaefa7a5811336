// Somebody who taps only what guides point at: for tests.
#pragma once

#include "engine/graphics/camera.h"
#include "game/guide/widgets.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

inline Ref<HotelGuideMask> ShownVeil() {  // empty: no guide waits for a tap
  for (const Ref<HotelGuideMask>& veil : UIRoot::Instance().node->GetAllBelow<HotelGuideMask>())
    if (veil->node->ActiveInScene()) return veil;
  return nullptr;
}

// Where there is no hole, in the middle of the screen. False: there was nothing to tap.
inline bool FollowGuide() {
  Ref<HotelGuideMask> veil = ShownVeil();
  if (!veil) return false;
  const Vec2 place = veil->ScreenPlace(), screen = ScreenSize();
  TapAt(place.x < 0 || place.y < 0 || place.x > screen.x || place.y > screen.y ? screen * 0.5f : place);
  return true;
}

}  // namespace Vantrel
