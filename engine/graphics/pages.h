// The texture array behind all pictures and glyphs. Used by the library's own files only.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/graphics/atlas_file.h"
#include "engine/graphics/picture.h"

namespace engine {

using PagePixels = std::vector<std::uint8_t>;  // kPageSize x kPageSize premultiplied RGBA, top row first

// A page that is loaded when it is first drawn; an empty answer leaves it empty.
std::uint16_t AddPage(std::function<PagePixels()> load);
void FreePage(std::uint16_t page);   // its place on the card; it is loaded anew when it is drawn again

int LayerOf(std::uint16_t page);     // its place in the texture array, brought there when it isn't; needs an open device
void BindPages();                    // the array, as texture 0

// Room for a picture made while the game runs. Pages that are empty again are used again.
PageArea ReserveArea(int width, int height);
void WriteArea(const PageArea& area, const std::uint8_t* pixels);
void ReleaseArea(const PageArea& area);

void ForgetPagesOnDevice();          // the device was closed

}  // namespace engine
