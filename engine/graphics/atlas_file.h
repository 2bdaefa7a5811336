// What the build writes of the atlases: "spriteatlas/index.json" (AtlasIndex), and of each in "spriteatlas/<name>/" this list
// as "pictures.json" and the pixels as "<page>.page" (2048 x 2048 premultiplied RGBA, top row first, packed by zstd). Weak devices
// use "small.json" and "small<page>.page", with a quarter of the pixels.
#pragma once

#include "engine/base/describe.h"
#include "engine/base/text.h"

namespace engine {

inline constexpr int kPageSize = 2048;
inline std::string AtlasPlace(std::string_view name) { return Cat("spriteatlas/", Lower(name), "/"); }

using AtlasIndex = OrderedMap<std::string, std::vector<std::string>>;  // their names, and others by which the game calls them

// All in the picture's own pixels, y from the top; what lies on a page in the page's.
struct AtlasTile {
  DESCRIBED(AtlasTile);
  FIELD(int, page);
  FIELD(int, x);
  FIELD(int, y);
  FIELD(int, width);
  FIELD(int, height);
  FIELD(int, left);  // where the tile lies in the picture
  FIELD(int, top);
};
struct AtlasPicture {
  DESCRIBED(AtlasPicture);
  FIELD(std::string, name);
  FIELD(int, width);  // of the whole picture, its empty rim included
  FIELD(int, height);
  FIELD(int, detail, 1);  // how many of its pixels lie side by side in one of a screen of 1920 x 1080
  FIELD(std::vector<AtlasTile>, tiles);  // one, but for pictures that are larger than a page
  FIELD(bool, opaque);                   // no pixel shows what lies below
  FIELD(std::vector<int>, slice);        // left, top, right, bottom borders; empty: none
};
struct AtlasFile {
  DESCRIBED(AtlasFile);
  FIELD(int, pages);
  FIELD(int, shrink, 1);  // how many of a picture's pixels lie side by side in one of a page
  FIELD(std::vector<AtlasPicture>, pictures);
};

}  // namespace engine
