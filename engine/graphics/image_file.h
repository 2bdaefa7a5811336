// Pictures as files: PNG and JPEG.
#pragma once

#include <string>
#include <string_view>

#include "engine/graphics/device.h"

namespace engine {

// Throws std::runtime_error with what is wrong. Not premultiplied.
Image ReadImage(std::string_view bytes);
std::string WritePng(const Image& image);
std::string WriteJpeg(const Image& image, int quality);  // quality 0 .. 100; transparency is lost

}  // namespace engine
