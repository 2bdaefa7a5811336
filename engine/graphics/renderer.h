// Draws the world: walks its tree for each camera and gathers everything in one list of quads (docs/drawing.md).
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/painter.h"

namespace engine {

void DrawWorld();  // into the screen and into the targets of cameras; opens the device when it is closed

struct FrameNumbers {
  int quads = 0, calls = 0;
  double seconds = 0;  // our own: the walk and the list, without the driver
};
const FrameNumbers& LastFrame();

// The quads of the last frame as they went to the card, for the benchmark's bare loop.
struct CapturedVertex {
  float x, y;
  std::uint16_t u, v;
  std::uint8_t colour[4];
  std::uint8_t layer, isGlyph, edge, softness;
};
const std::vector<CapturedVertex>& LastVertices();

void ForgetRendererOnDevice();

}  // namespace engine
