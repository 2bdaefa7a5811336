#include "tools/content/atlas.h"

#include <algorithm>
#include <cstring>
#include <tuple>

namespace content {
namespace {

using engine::kPageSize;
constexpr int kRim = 1;                              // pixels around each tile that repeat what lies next to it in the picture
constexpr int kLargest = kPageSize - 2 * kRim;

struct Tile {
  int picture;
  engine::AtlasTile place;
};

// What isn't empty, with one clear pixel around it so that its edge stays soft.
void Trim(const Pixels& p, int& left, int& top, int& right, int& bottom) {
  left = p.width, top = p.height, right = 0, bottom = 0;
  for (int y = 0; y < p.height; ++y)
    for (int x = 0; x < p.width; ++x)
      if (p.At(x, y)[3]) {
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
      }
  if (left >= right) {  // all clear: one pixel stands for it
    left = top = 0, right = bottom = 1;
    return;
  }
  left = std::max(0, left - 1), top = std::max(0, top - 1);
  right = std::min(p.width, right + 1), bottom = std::min(p.height, bottom + 1);
}

// Keeps for each column of a page how far it is filled, and puts each tile where it ends up highest.
class Skyline {
 public:
  bool Place(int width, int height, int& x, int& y) {
    int best = kPageSize + 1;
    for (std::size_t i = 0; i < steps_.size(); ++i) {
      if (steps_[i].x + width > kPageSize) break;
      int floor = 0;
      for (std::size_t j = i; j < steps_.size() && steps_[j].x < steps_[i].x + width; ++j) floor = std::max(floor, steps_[j].y);
      if (floor + height <= kPageSize && floor + height < best) best = floor + height, x = steps_[i].x, y = floor;
    }
    if (best > kPageSize) return false;
    std::vector<Step> next;
    int end = x + width, beyond = 0;  // the height that goes on behind the tile
    for (const Step& s : steps_) {
      if (s.x <= end) beyond = s.y;
      if (s.x < x || s.x > end) next.push_back(s);
    }
    next.push_back({x, best});
    if (end < kPageSize) next.push_back({end, beyond});
    std::sort(next.begin(), next.end(), [](const Step& a, const Step& b) { return a.x < b.x; });
    steps_ = std::move(next);
    return true;
  }

 private:
  struct Step {
    int x, y;
  };
  std::vector<Step> steps_{{0, 0}};
};

void CopyTile(const Pixels& from, const engine::AtlasTile& tile, std::vector<std::uint8_t>& page) {
  for (int y = -kRim; y < tile.height + kRim; ++y)
    for (int x = -kRim; x < tile.width + kRim; ++x) {
      int sourceX = std::clamp(tile.left + x, 0, from.width - 1), sourceY = std::clamp(tile.top + y, 0, from.height - 1);
      std::memcpy(&page[(static_cast<std::size_t>(tile.y + y) * kPageSize + tile.x + x) * 4], from.At(sourceX, sourceY), 4);
    }
}

}  // namespace

Atlas Pack(const AtlasRecipe& recipe, const std::vector<Pixels>& pictures) {
  Atlas atlas;
  std::vector<Tile> tiles;
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    const Pixels& p = pictures[i];
    engine::AtlasPicture entry;
    entry.name = recipe.pictures[i].name;
    entry.width = p.width;
    entry.height = p.height;
    for (const Slice& slice : recipe.slices)
      for (const std::string& name : slice.names)
        if (Matches(entry.name, name)) entry.slice = slice.borders;
    bool large = p.width >= 512 && p.height >= 512;  // a smaller one saves nothing when it isn't blended
    entry.opaque = large && std::all_of(p.rgba.begin(), p.rgba.end(), [k = 0](std::uint8_t v) mutable { return ++k % 4 || v == 255; });
    int left, top, right, bottom;
    Trim(p, left, top, right, bottom);
    if (!entry.slice.empty()) left = top = 0, right = p.width, bottom = p.height;  // its borders count from its edges
    int columns = (right - left + kLargest - 1) / kLargest, rows = (bottom - top + kLargest - 1) / kLargest;
    for (int row = 0; row < rows; ++row)
      for (int column = 0; column < columns; ++column) {
        Tile tile{static_cast<int>(i), {}};
        tile.place.left = left + (right - left) * column / columns;
        tile.place.top = top + (bottom - top) * row / rows;
        tile.place.width = left + (right - left) * (column + 1) / columns - tile.place.left;
        tile.place.height = top + (bottom - top) * (row + 1) / rows - tile.place.top;
        tiles.push_back(tile);
      }
    atlas.file.pictures.push_back(entry);
  }
  std::sort(tiles.begin(), tiles.end(), [](const Tile& a, const Tile& b) {
    auto key = [](const Tile& t) { return std::tuple(-t.place.height, -t.place.width, t.picture, t.place.top, t.place.left); };
    return key(a) < key(b);
  });
  std::vector<Skyline> skylines;
  for (Tile& tile : tiles) {
    int x = 0, y = 0;
    std::size_t page = 0;
    int width = tile.place.width + 2 * kRim, height = tile.place.height + 2 * kRim;
    while (page < skylines.size() && !skylines[page].Place(width, height, x, y)) ++page;
    if (page == skylines.size()) {
      skylines.emplace_back().Place(width, height, x, y);
      atlas.pages.emplace_back(std::size_t{kPageSize} * kPageSize * 4);
    }
    tile.place.page = static_cast<int>(page);
    tile.place.x = x + kRim;
    tile.place.y = y + kRim;
    CopyTile(pictures[tile.picture], tile.place, atlas.pages[page]);
    atlas.file.pictures[tile.picture].tiles.push_back(tile.place);
  }
  atlas.file.pages = static_cast<int>(atlas.pages.size());
  return atlas;
}

}  // namespace content
