// Draws the world: walks its tree for each camera and gathers everything in one list of quads (docs/drawing.md).
#pragma once

#include <vector>

namespace engine {

struct Vertex;
struct Run;

void DrawWorld();  // into the screen and into the targets of cameras; opens the device when it is closed

struct FrameNumbers {
  int quads = 0, calls = 0;
  double seconds = 0;  // our own: the walk and the list, without the driver
};
const FrameNumbers& LastFrame();

// What went to the card in the last frame, for the benchmark's bare loop (engine/graphics/draw_list.h).
const std::vector<Vertex>& LastVertices();
const std::vector<Run>& LastRuns();

void ForgetRendererOnDevice();

}  // namespace engine
