// Room in a page for pictures and letters that come and go. They stand side by side on shelves of about their height.
#pragma once

#include <vector>

namespace engine {

class Shelves {
 public:
  explicit Shelves(int side) : side_(side), shelves_{{0, side, {{0, side}}}} {}

  bool Take(int width, int height, int& x, int& y);  // false: there is no room
  void Give(int x, int y, int width);                // back, as it was taken
  bool Empty() const { return shelves_.size() == 1 && IsFree(shelves_[0]); }

 private:
  struct Span {
    int x, width;
  };
  struct Shelf {
    int y, height;
    std::vector<Span> free;  // from the left, never touching each other
  };
  bool IsFree(const Shelf& shelf) const { return shelf.free.size() == 1 && shelf.free[0].width == side_; }

  int side_;
  std::vector<Shelf> shelves_;  // from the top, without gaps
};

}  // namespace engine
