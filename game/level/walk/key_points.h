// The points and layers of a map that have a fixed role (game/map/names.h lists the roles).
#pragma once

#include "engine/scene/node.h"
#include "game/map/names.h"

namespace Vantrel {

class PointNodeParent;

using KeyPoints = OrderedMap<eScenePointType, int>;  // the path point that has the role
using KeyLayers = OrderedMap<eSceneLayerType, int>;  // the sorting order of its layer

// Of the children of the map's "KeyPoints" and "KeyLayers". What is named wrongly is logged and left out.
KeyPoints ReadKeyPoints(const Ref<Node>& keyPoints);
KeyLayers ReadKeyLayers(const Ref<Node>& keyLayers, const PointNodeParent& graph);

}  // namespace Vantrel
