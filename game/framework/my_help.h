// Angles on the ground (x and z) and short times. For files, JSON and nodes the engine has better: Folder, FromJson, Node::Clone.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace Vantrel::myHelp {
using namespace engine;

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
