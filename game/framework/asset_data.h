// An asset that is kept for a while after its last use, and the order in which such are given up.
//
//   std::multiset<AssetData, ByLastUsingTime> spare;  // the longest unused first
#pragma once

#include <any>
#include <string>

namespace Vantrel {

struct AssetData {
  std::string resKey;
  std::any asset;
  int refCount = 0;         // who holds it
  float lastUsingTime = 0;  // seconds of game time when the last one let it go
};

struct ByLastUsingTime {
  bool operator()(const AssetData& a, const AssetData& b) const { return a.lastUsingTime < b.lastUsingTime; }
};

}  // namespace Vantrel
