#include "game/framework/values/random_picks.h"

#include <algorithm>

#include "engine/base/text.h"

namespace Vantrel {

int RandomSelectIndex(std::span<const int> weights) {
  std::int64_t sum = 0;
  for (int weight : weights) sum += weight;
  return sum > 0 ? WeightedSelectionIndex(weights, sum, [](int weight) { return weight; }) : -1;
}

std::vector<int> GenerateRandom(int count, int min, int max) {
  std::int64_t values = static_cast<std::int64_t>(max) - min;
  if (count < 0 || max <= min || count > values)
    throw std::out_of_range(Cat("Range ", min, " to ", max, " (", values, " values), or count ", count, " is illegal"));
  std::vector<int> drawn;
  for (int top = max - count; top < max; ++top) {  // Robert Floyd's sampling algorithm
    const int number = TheRandom().Int(min, top + 1);
    const bool isNew = std::find(drawn.begin(), drawn.end(), number) == drawn.end();
    drawn.push_back(isNew ? number : top);  // `top` is new in any case, because it was out of range until now
  }
  return drawn;
}

}  // namespace Vantrel
