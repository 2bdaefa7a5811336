// The least that an OpenGL ES program can do to show the last frame: no scene, no list, only its quads from the same texture
// pages in as many calls. What a frame of ours takes beyond this loop is what the engine costs.
#pragma once

#include <vector>

#include "engine/graphics/draw_list.h"

class BareLoop {
 public:
  BareLoop();
  void Take();   // the quads that DrawWorld drew last
  void Frame();  // draws them into the screen

 private:
  std::vector<engine::Vertex> vertices_;
  std::vector<engine::Run> runs_;
  unsigned pictures_, letters_, array_, buffer_, indices_;
};
