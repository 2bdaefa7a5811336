// Operations on lists and maps that the standard library doesn't have.
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Vantrel {

// Returns the list without repeated elements. Keeps the first of equal elements.
template <class T>
std::vector<T> ClearRepetition(const std::vector<T>& list) {
  std::vector<T> kept;
  for (const T& item : list)
    if (std::find(kept.begin(), kept.end(), item) == kept.end()) kept.push_back(item);
  return kept;
}

// Returns the last key with this value; K{} if there is none.
template <class K, class V>
K FindKeyByValue(const engine::OrderedMap<K, V>& map, const V& value) {
  K last{};
  for (const auto& [key, other] : map)
    if (other == value) last = key;
  return last;
}

// Removes the last entry with this value. Returns false if there is none.
template <class K, class V>
bool RemoveByValue(engine::OrderedMap<K, V>& map, const V& value) {
  std::optional<K> last;
  for (const auto& [key, other] : map)
    if (other == value) last = key;
  return last && map.Erase(*last);
}

}  // namespace Vantrel
