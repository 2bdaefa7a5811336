// Angles on the ground (x and z), short times, and searches that the standard library has no word for.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ordered_map.h"

namespace Vantrel::myHelp {
using namespace engine;

constexpr Vec2 Vec3ToVec2(Vec3 point) { return {point.x, point.z}; }
constexpr Vec3 Vec2ToVec3(Vec2 point) { return {point.x, 0, point.y}; }
float GetAngle(Vec3 start, Vec3 end);   // degrees from the x axis, -90 to 270; straight up is 0, down 180
float GetAngleY(Vec3 a, Vec3 b);        // degrees from the z axis
float angleAB(Vec3 a, Vec3 b);          // radians from the z axis, 0 to 2 pi
std::string SplitString(std::string_view text, std::size_t index);  // the part between "_"; throws beyond the last
std::string TimeSpanToString(std::int64_t seconds);                 // "25:07", hours and minutes

template <class T>
std::vector<T> ClearRepetition(const std::vector<T>& list) {  // the first of each
  std::vector<T> kept;
  for (const T& item : list)
    if (std::find(kept.begin(), kept.end(), item) == kept.end()) kept.push_back(item);
  return kept;
}

}  // namespace Vantrel::myHelp

namespace Vantrel::DictionaryExtensions {

template <class K, class V>
K FindKeyByValue(const engine::OrderedMap<K, V>& map, const V& value) {  // the last such; K{} when there is none
  K key{};
  for (const auto& [k, v] : map)
    if (v == value) key = k;
  return key;
}
template <class K, class V>
bool RemoveByValue(engine::OrderedMap<K, V>& map, const V& value) {  // the last such
  const K* key = nullptr;
  for (const auto& [k, v] : map)
    if (v == value) key = &k;
  return key && map.Erase(K(*key));
}

}  // namespace Vantrel::DictionaryExtensions
