// Players' photos and the pictures of live events come from outside. ReadImage must refuse a damaged one or return all of its
// pixels.
#include "engine/graphics/image_file.h"

#include <cstdlib>
#include <stdexcept>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  try {
    engine::Pixels image = engine::ReadImage({reinterpret_cast<const char*>(data), size});
    if (image.width <= 0 || image.rgba.size() != std::size_t{4} * image.width * image.height) std::abort();
  } catch (const std::runtime_error&) {
  }
  return 0;
}
