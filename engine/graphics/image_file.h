// Pictures as files: PNG and JPEG.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;  // top row first
};

// Throws std::runtime_error with what is wrong, also when a side has more than `mostSide` pixels. Not premultiplied.
Pixels ReadImage(std::string_view bytes, unsigned mostSide = 16384);
std::string WritePng(const Pixels& pixels);
Pixels Shrunk(const Pixels& large, int times);
std::string WriteJpeg(const Pixels& pixels, int quality);  // quality 0 .. 100; transparency is lost

}  // namespace engine
