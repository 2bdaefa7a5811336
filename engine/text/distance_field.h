// Distance fields store for each pixel the distance to the edge of a shape, so that the shape stays sharp at every size.
// FreeType has a function for this, but it takes about 100 times as long.
#pragma once

#include <cstdint>
#include <vector>

namespace engine {

struct DistanceField {
  int width = 0, height = 0;
  std::vector<std::uint8_t> distances;  // 128 on the edge, 255 `spread` pixels inside, 0 `spread` pixels outside; top row first
};

// `drawn` is the shape in grey, 255 inside and 0 outside. It has `scale` times the resolution of the result, and `pitch` bytes
// per row. The result has a border of `spread` pixels around the shape.
DistanceField MakeDistanceField(const std::uint8_t* drawn, int width, int height, int pitch, int scale, int spread);

}  // namespace engine
