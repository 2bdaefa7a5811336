// The texture array behind all pictures and letters. Used by the library's own files only.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/graphics/atlas_file.h"
#include "engine/graphics/picture.h"

namespace engine {

inline constexpr std::size_t kPageBytes = std::size_t{kPageSize} * kPageSize * 4;  // premultiplied RGBA, top row first

// A page of the build's atlases. `load` fills it when it is first drawn; false leaves it clear.
std::uint16_t AddPage(std::function<bool(std::uint8_t* pixels)> load);
void FreePage(std::uint16_t page);  // on the card; it is loaded anew when it is drawn again
void FreeUnseenPages();             // those that the last frame didn't draw

int LayerOf(std::uint16_t page);    // its place in the array; BindPages brings there what isn't there yet
void BindPages();                   // the array, as texture 0; needs an open device
void TidyPages();                   // between frames: gives memory back, and so changes places

// Room for what is made while the game runs; empty when it is larger than this.
inline constexpr int kLargestArea = kPageSize - 2;
PageArea ReserveArea(int width, int height);        // RGBA
PageArea ReserveGlyphArea(int width, int height);   // one byte a pixel: four letters share each place of a page
PageArea WhiteArea();                               // among the letters: a page of its own would take 16 MB
void WriteArea(const PageArea& area, const std::uint8_t* pixels, int pixelsPerRow);
void CopyTargetTo(const PageArea& area, int x, int y);  // from the bound framebuffer, whose first row is the upper one
void ReleaseArea(const PageArea& area);

void ForgetPagesOnDevice();         // the device was closed
int PagesOnDevice();

}  // namespace engine
