#include "engine/base/ordered_map.h"

#include <algorithm>

namespace engine {

// Ids lie close together, or some thousands apart.
static std::size_t Spread(std::size_t hash) { return hash * 0x9E3779B97F4A7C15 >> 32; }

void KeyIndex::Clear() {
  places_.clear();
  taken_ = 0;
}

void KeyIndex::Add(std::size_t hash, std::size_t entry) {
  if (++taken_ * 2 > places_.size()) {
    std::vector<Place> before = std::exchange(places_, std::vector<Place>(std::max<std::size_t>(places_.size() * 2, 64)));
    taken_ = 1;
    for (const Place& p : before)
      if (p.entry != kNone) Add(p.hash, p.entry);
  }
  std::size_t at = Spread(hash);
  while (places_[at & (places_.size() - 1)].entry != kNone) ++at;
  places_[at & (places_.size() - 1)] = {hash, entry};
}

std::size_t KeyIndex::Next(std::size_t hash, std::size_t& place) const {
  for (;;) {
    const Place& p = places_[(Spread(hash) + place++) & (places_.size() - 1)];
    if (p.entry == kNone || p.hash == hash) return p.entry;
  }
}

}  // namespace engine
