// The card's side of a frame: its programs, and the buffers that all vertices go through. Used by the library's own files only.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/graphics/draw_list.h"

namespace engine {

class Stream {
 public:
  void Upload(const std::vector<Vertex>& vertices);  // all of a frame
  int Draw(const Run& run);                          // into the bound framebuffer; how many calls it took
  void Forget();                                     // the device was closed

 private:
  void Open();
  void Use(const Run& run);
  int Parameter(const char* name) const;  // of the program for looks

  unsigned programs_[4] = {};  // by Program
  // Three buffers in turn: the card may still read those before.
  static constexpr int kTurns = 3;
  unsigned arrays_[kTurns] = {}, buffers_[kTurns] = {}, indices_ = 0;
  std::size_t room_[kTurns] = {};
  std::size_t indexed_ = 0;  // quads
  int turn_ = 0;
};

}  // namespace engine
