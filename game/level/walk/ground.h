// The floor of the hotel that is open: its points, the ways between them, and those with a role. Everybody walks on it.
#pragma once

#include "game/level/walk/key_points.h"
#include "game/level/walk/point_graph.h"

namespace Vantrel {

struct Ground {
  Ref<PointNodeParent> path;
  KeyPoints keyPoints;
  KeyLayers keyLayers;

  int PointOf(eScenePointType role) const;  // -1: the hotel has none
  Vec2 PlaceOf(eScenePointType role) const;
  bool IsEscalator(int from, int to) const;
  bool LeadsOutside(int from, int to) const;  // to where long screens no longer see anybody, or back from there
};
Ground& TheGround();

}  // namespace Vantrel
