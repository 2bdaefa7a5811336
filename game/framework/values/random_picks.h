// Chance for tables and lists. All draws come from Chance(), so that a seed plays the same game.
#pragma once

#include <iterator>
#include <span>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/random.h"

namespace Vantrel {
using namespace engine;

// The index of a weight, as likely as it is large; -1 when there is none above 0.
int RandomSelectIndex(std::span<const int> weights);
// `count` different numbers, min <= each < max. Throws when there are not so many.
std::vector<int> GenerateRandom(int count, int min, int max);

// The index of an element, as likely as its weight is large: whole numbers or floats. Without a sum it is worked out.
template <class List, class Weight, class F>
int WeightedSelectionIndex(const List& elements, Weight weightSum, F weightOf) {
  if (elements.empty()) throw std::logic_error("Cannot perform selection on an empty collection");
  using Sum = std::conditional_t<std::is_integral_v<Weight>, std::int64_t, Weight>;  // of tables that nobody has added up
  Sum sum = weightSum;
  if (sum <= 0) {
    sum = 0;
    for (auto& element : elements) sum += weightOf(element);
  }
  Sum drawn = 0;
  if constexpr (!std::is_integral_v<Weight>) drawn = Chance().Float() * sum;
  else if (sum > 0) drawn = static_cast<Sum>(Chance().Next() % static_cast<std::uint64_t>(sum));
  int index = 0;
  for (auto& element : elements) {
    if ((drawn -= weightOf(element)) < 0) return index;
    ++index;
  }
  throw std::invalid_argument("Weighted selection exceeded indexable range. Is your weightSum correct?");
}
template <class List, class Weight, class F>
auto& WeightedSelection(List& elements, Weight weightSum, F weightOf) {
  return *std::next(elements.begin(), WeightedSelectionIndex(elements, weightSum, weightOf));
}

template <class List>
auto& RandomOf(List& list) {
  if (list.empty()) throw std::out_of_range("List needs at least one entry to call Random()");
  return list.size() == 1 ? list[0] : list[static_cast<std::size_t>(Chance().Int(0, static_cast<int>(list.size())))];
}

template <class List>
void Shuffle(List& list) {
  int count = static_cast<int>(list.size());
  for (int i = 0; i + 1 < count; ++i)
    std::swap(list[static_cast<std::size_t>(i)], list[static_cast<std::size_t>(Chance().Int(i, count))]);
}

}  // namespace Vantrel
