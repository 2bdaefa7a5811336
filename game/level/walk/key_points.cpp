#include "game/level/walk/key_points.h"

#include "engine/base/log.h"
#include "game/level/walk/point_graph.h"

namespace Vantrel {

// Calls `add` with the role and the number that each child's name consists of.
template <class Role, class F>
static void ForEachRole(const Ref<Node>& parent, F add) {
  for (const Ref<Node>& child : parent->Children()) {
    if (!child) continue;
    auto [kind, number] = SplitName(child->name);
    Role role;
    int id;
    if (!ReadWhole(number, id)) LogError("the key point ", kind, " names no point: ", number);
    else if (!FromName(kind, role)) LogError("there is no key point ", kind);
    else add(role, id);
  }
}

KeyPoints ReadKeyPoints(const Ref<Node>& keyPoints) {
  KeyPoints points;
  ForEachRole<eScenePointType>(keyPoints, [&](eScenePointType type, int id) {
    if (points.Has(type)) LogError("KeyPoint:", NameOf(type), " is there twice; the first one counts");
    else points[type] = id;
  });
  return points;
}

KeyLayers ReadKeyLayers(const Ref<Node>& keyLayers, const PointNodeParent& graph) {
  KeyLayers layers;
  ForEachRole<eSceneLayerType>(keyLayers, [&](eSceneLayerType type, int layer) { layers[type] = graph.GetLayerByName(layer); });
  return layers;
}

}  // namespace Vantrel
