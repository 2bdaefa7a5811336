// content/build.txt as the compiler uses it.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content {

namespace fs = std::filesystem;

struct Source {  // one picture of an atlas
  std::string name;
  std::vector<fs::path> layers;  // back to front; one, unless it is flattened
  int detail = 1;                // how many times as large its pixels are drawn
  bool last = false;             // packed after the others, so that those lie together
};
struct Slice {
  std::vector<std::string> names;  // with *
  std::vector<int> borders;
};
struct AtlasRecipe {
  std::string name;
  std::vector<std::string> otherNames;
  std::vector<Source> pictures;
  std::vector<Slice> slices;
};
struct Copy {
  fs::path from;
  std::string name;  // as the game calls it: "UI/HotelUI/Notice.layout"
  std::string to;    // the same in lower case, as it lies on the disk
  std::vector<fs::path> more = {};  // JSON files that are joined to it
};
struct FontRecipe {
  std::string to;
  std::string package;  // of Debian, whose licence goes with it
  fs::path from;
  unsigned face;  // in a file of several
  std::string letters;
};
struct Recipe {
  std::vector<AtlasRecipe> atlases;
  std::vector<FontRecipe> fonts;
  std::vector<Copy> copies;
  std::vector<Copy> sealed;      // enciphered
  std::vector<Copy> hotels;      // to a path without its ending
  std::vector<fs::path> unused;  // files that no line takes
};

// Throws std::runtime_error with a line for each thing that is wrong: "content/build.txt:12: ...".
Recipe ReadRecipe(const fs::path& content);

// * stands for anything within a folder, and at the end of a path for whole folders too.
bool Matches(std::string_view name, std::string_view pattern);

}  // namespace content
