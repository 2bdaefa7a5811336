#include "tools/content/recipe.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <map>
#include <sstream>

#include "engine/base/text.h"

namespace content {
namespace {

using engine::Cat;
using engine::Lower;

// What each * of the pattern stands for in the text; false when they don't match.
bool Match(std::string_view text, std::string_view pattern, std::vector<std::string>& stars) {
  if (pattern.empty()) return text.empty();
  if (pattern[0] != '*') return !text.empty() && text[0] == pattern[0] && Match(text.substr(1), pattern.substr(1), stars);
  for (std::size_t length = text.size() + 1; length-- > 0;) {
    std::size_t before = stars.size();
    if (text.substr(0, length).find('/') != text.npos) continue;  // a star stays in its folder
    stars.emplace_back(text.substr(0, length));
    if (Match(text.substr(length), pattern.substr(1), stars)) return true;
    stars.resize(before);
  }
  return false;
}

std::string Fill(std::string_view pattern, const std::vector<std::string>& stars) {
  std::string out;
  std::size_t next = 0;
  for (char c : pattern) {
    if (c != '*') out += c;
    else if (next < stars.size()) out += stars[next++];
  }
  return out;
}

struct Found {
  fs::path path;
  std::vector<std::string> stars;
};
// Files below `content` that the pattern names, in the order of their names. A last * also takes whole folders.
std::vector<Found> Files(const fs::path& content, const std::string& pattern) {
  std::vector<Found> found;
  fs::path root = content / pattern.substr(0, pattern.rfind('/', std::min(pattern.find('*'), pattern.size())));
  if (fs::is_regular_file(content / pattern)) return {{content / pattern, {}}};
  if (!fs::is_directory(root)) return found;
  bool folders = pattern.ends_with("/*");
  for (const auto& entry : fs::recursive_directory_iterator(root)) {
    if (!entry.is_regular_file()) continue;
    std::string relative = entry.path().lexically_relative(content).generic_string();
    std::vector<std::string> stars;
    if (folders && relative.starts_with(pattern.substr(0, pattern.size() - 1))) found.push_back({entry.path(), {relative.substr(pattern.size() - 1)}});
    else if (Match(relative, pattern, stars)) found.push_back({entry.path(), stars});
  }
  std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) { return a.path < b.path; });
  return found;
}

}  // namespace

bool Matches(std::string_view name, std::string_view pattern) {
  std::vector<std::string> stars;
  return Match(name, pattern, stars);
}

Recipe ReadRecipe(const fs::path& content) {
  Recipe recipe;
  std::ifstream file(content / "build.txt");
  if (!file) throw std::runtime_error(Cat((content / "build.txt").string(), " is missing"));
  std::map<std::string, int> lineOf;  // of each picture's name
  std::string line;
  for (int number = 1; std::getline(file, line); ++number) {
    auto fail = [&](const std::string& why) { throw std::runtime_error(Cat("build.txt:", number, ": ", why)); };
    std::istringstream in(line.substr(0, line.find('#')));
    std::vector<std::string> words(std::istream_iterator<std::string>(in), {});
    if (words.empty()) continue;
    const std::string& verb = words[0];
    if (verb == "atlas" && words.size() == 2) {
      recipe.atlases.push_back({words[1], {}, {}});
      continue;
    }
    if (verb == "copy" && words.size() == 4 && words[2] == "to") {
      for (const Found& f : Files(content, words[1])) {
        std::string rest = words[1].ends_with("/*") ? f.stars[0] : f.path.filename().string();
        recipe.copies.push_back({f.path, Lower(Cat(words[3], "/", rest))});
      }
      continue;
    }
    if (verb == "hotels" && words.size() == 4 && words[2] == "to") {
      for (const Found& f : Files(content, words[1])) recipe.hotels.push_back({f.path, Lower(Cat(words[3], "/", f.path.stem().string()))});
      continue;
    }
    if (verb == "font" && words.size() == 7 && words[4] == "face") {
      recipe.fonts.push_back({Lower(words[1]), words[2], fs::path("/usr/share/fonts") / words[3], static_cast<unsigned>(std::atoi(words[5].c_str())), words[6]});
      continue;
    }
    if (recipe.atlases.empty()) fail("an \"atlas\" line comes first");
    AtlasRecipe& atlas = recipe.atlases.back();
    std::size_t before = atlas.pictures.size();
    if (verb == "pictures" && words.size() == 4 && words[2] == "as") {
      for (const Found& f : Files(content, words[1])) {
        std::vector<std::string> stars = f.stars;
        atlas.pictures.push_back({Fill(words[3], stars), {f.path}});
      }
      if (atlas.pictures.size() == before) fail(Cat("no file is called ", words[1]));
    } else if (verb == "flatten" && words.size() >= 3) {
      Source flat{words[1], {}};
      for (std::size_t i = 2; i < words.size(); ++i) {
        if (!fs::is_regular_file(content / words[i])) fail(Cat("there is no file ", words[i]));
        flat.layers.push_back(content / words[i]);
      }
      atlas.pictures.push_back(flat);
    } else if (verb == "slice" && words.size() >= 6) {
      Slice slice{{words.begin() + 1, words.end() - 4}, {}};
      for (auto w = words.end() - 4; w != words.end(); ++w) slice.borders.push_back(std::atoi(w->c_str()));
      atlas.slices.push_back(slice);
    } else {
      fail(Cat("this line can't be read: ", line));
    }
    for (std::size_t i = before; i < atlas.pictures.size(); ++i) {
      auto [known, isNew] = lineOf.emplace(atlas.pictures[i].name, number);
      if (!isNew) fail(Cat("the picture ", known->first, " has the name of one of line ", known->second));
    }
  }
  return recipe;
}

}  // namespace content
