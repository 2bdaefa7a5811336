// Chance for tables and lists. All draws come from Chance(), so that a seed plays the same game.
#pragma once

#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/random.h"

namespace Vantrel {
using namespace engine;

namespace CommonUtils {
// The index of a weight, as likely as it is large; -1 when there is none above 0.
int RandomSelectIndex(std::span<const int> weights);
// `count` different numbers, min <= each < max. Throws when there are not so many.
std::vector<int> GenerateRandom(int count, int min, int max);
}  // namespace CommonUtils

template <class List>
auto& RandomOf(List& list) {
  if (list.empty()) throw std::out_of_range("List needs at least one entry to call Random()");
  return list.size() == 1 ? list[0] : list[static_cast<std::size_t>(Chance().Int(0, static_cast<int>(list.size())))];
}

template <class List>
void Shuffle(List& list) {
  int count = static_cast<int>(list.size());
  for (int i = 0; i + 1 < count; ++i) std::swap(list[static_cast<std::size_t>(i)], list[static_cast<std::size_t>(Chance().Int(i, count))]);
}

}  // namespace Vantrel
