#include "engine/text/distance.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kFar = 1e9f;

// Squared distances along one row to the nearest parabola's foot: the lower envelope of parabolas.
void TransformRow(float* values, int count, int step, std::vector<float>& from, std::vector<int>& feet, std::vector<float>& bounds) {
  for (int i = 0; i < count; ++i) from[i] = values[i * step];
  int last = 0;
  feet[0] = 0;
  bounds[0] = -kFar;
  bounds[1] = kFar;
  for (int q = 1; q < count; ++q) {
    auto meet = [&](int p) { return ((from[q] + static_cast<float>(q) * q) - (from[p] + static_cast<float>(p) * p)) / static_cast<float>(2 * (q - p)); };
    float s = meet(feet[last]);
    while (s <= bounds[last]) s = meet(feet[--last]);
    feet[++last] = q;
    bounds[last] = s;
    bounds[last + 1] = kFar;
  }
  for (int q = 0, k = 0; q < count; ++q) {
    while (bounds[k + 1] < static_cast<float>(q)) ++k;
    float away = static_cast<float>(q - feet[k]);
    values[q * step] = away * away + from[feet[k]];
  }
}

void Transform(std::vector<float>& grid, int width, int height) {
  std::size_t longest = static_cast<std::size_t>(std::max(width, height));
  std::vector<float> from(longest), bounds(longest + 1);
  std::vector<int> feet(longest);
  for (int x = 0; x < width; ++x) TransformRow(&grid[x], height, width, from, feet, bounds);
  for (int y = 0; y < height; ++y) TransformRow(&grid[static_cast<std::size_t>(y) * width], width, 1, from, feet, bounds);
}

}  // namespace

DistanceImage Distances(const std::uint8_t* drawn, int width, int height, int pitch, int larger, int spread) {
  DistanceImage out;
  out.width = (width + larger - 1) / larger + 2 * spread;
  out.height = (height + larger - 1) / larger + 2 * spread;
  int gridWidth = out.width * larger, gridHeight = out.height * larger, rim = spread * larger;
  std::vector<float> outside(static_cast<std::size_t>(gridWidth) * gridHeight, kFar), inside(outside.size(), 0);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // A half covered pixel lies on the edge; its cover says how far the edge is from its middle.
      float cover = static_cast<float>(drawn[y * pitch + x]) / 255;
      if (cover == 0) continue;
      std::size_t at = static_cast<std::size_t>(y + rim) * gridWidth + x + rim;
      float beyond = std::max(0.0f, 0.5f - cover), within = std::max(0.0f, cover - 0.5f);
      outside[at] = cover == 1 ? 0 : beyond * beyond;
      inside[at] = cover == 1 ? kFar : within * within;
    }
  Transform(outside, gridWidth, gridHeight);
  Transform(inside, gridWidth, gridHeight);
  out.distances.resize(static_cast<std::size_t>(out.width) * out.height);
  float scale = 127.5f / static_cast<float>(spread * larger);
  for (int y = 0; y < out.height; ++y)
    for (int x = 0; x < out.width; ++x) {
      float sum = 0;  // of the drawn pixels that lie in this one
      for (int dy = 0; dy < larger; ++dy)
        for (int dx = 0; dx < larger; ++dx) {
          std::size_t at = static_cast<std::size_t>(y * larger + dy) * gridWidth + x * larger + dx;
          sum += std::sqrt(inside[at]) - std::sqrt(outside[at]);
        }
      float distance = sum / static_cast<float>(larger * larger);
      out.distances[static_cast<std::size_t>(y) * out.width + x] =
          static_cast<std::uint8_t>(std::clamp(127.5f + distance * scale, 0.0f, 255.0f) + 0.5f);
    }
  return out;
}

}  // namespace engine
