#include "game/level/key_points.h"

#include <charconv>

#include "engine/base/log.h"
#include "game/level/point_graph.h"

namespace Vantrel {

bool ReadWhole(std::string_view text, int& number) {
  const char* end = text.data() + text.size();
  auto [stop, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && stop == end;
}

// Calls `add` with the role and the number that each child's name consists of.
template <class Role, class F>
static void ForEachRole(const Ref<Node>& parent, F add) {
  for (const Ref<Node>& child : parent->Children()) {
    if (!child) continue;
    std::string_view name = child->name;
    std::size_t bar = std::min(name.find('_'), name.size());
    std::string_view kind = name.substr(0, bar), number = name.substr(std::min(bar + 1, name.size()));
    Role role;
    int id;
    if (!ReadWhole(number, id)) LogError("KeyPoint:", kind, "的PointId=", number, "，设置有误！");
    else if (!FromName(kind, role)) LogError("未知的KeyPoint类型", kind);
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
