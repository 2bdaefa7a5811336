#include "tools/content/build.h"

#include <zstd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <set>

#include "build_settings.h"
#include "engine/base/cipher.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/graphics/image_file.h"
#include "tools/content/atlas.h"
#include "tools/content/font_subset.h"
#include "tools/content/thai.h"
#include "tools/content/work.h"
#include "tools/hotel/hotel.h"

namespace content {
namespace {

using engine::Cat;
constexpr int kVersion = 10;  // raise it when the same sources give other atlases or fonts

struct Size {  // in which an atlas is made
  int shrink;
  const char *list, *pages;
};
constexpr Size kSizes[] = {{1, "pictures.json", ""}, {2, "small.json", "small"}};  // the second for devices with little memory

class Builder {
 public:
  Builder(const fs::path& content, const fs::path& output) : content_(content), output_(output), recipe_(ReadRecipe(content)) {}

  void Run() {
    auto start = std::chrono::steady_clock::now();
    for (const fs::path& file : recipe_.unused)
      std::printf("%s: warning: no line of build.txt takes this file: write one, or delete the file\n", file.c_str());
    engine::AtlasIndex names;
    for (const AtlasRecipe& atlas : recipe_.atlases) {
      Try([&] { MakeAtlas(atlas); });
      names[atlas.name] = atlas.otherNames;
    }
    Make("spriteatlas/index.json", engine::ToJson(names));
    Try([&] { ForAll(recipe_.fonts.size(), [&](std::size_t i) { MakeFont(recipe_.fonts[i]); }); });
    for (const FontRecipe& font : recipe_.fonts) made_.insert({font.to, font.to + ".license.txt", font.to + ".state"});
    for (const Copy& copy : recipe_.copies) Try([&] { CopyFile(copy); });
    for (const Copy& copy : recipe_.sealed)
      Try([&] {
        Make(copy.to, engine::ToBase64(engine::EncryptAes128Ecb(ReadFile(copy.from), Vantrel::BuildSettings::kPluginsKey)));
      });
    for (const Copy& hotel : recipe_.hotels) Try([&] { MakeHotel(hotel); });
    if (!problems_.empty()) throw std::runtime_error(problems_);

    RemoveOthers();
    if (!changed_) return;
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("content: %d changed, made in %.1f s\n", changed_.load(), seconds);
  }

 private:
  // What goes wrong doesn't keep the rest from being made.
  template <class F>
  void Try(F make) {
    try {
      make();
    } catch (const std::exception& e) {
      problems_ += Cat(problems_.empty() ? "" : "\n", e.what());
    }
  }

  void Make(const std::string& name, std::string_view bytes) {
    made_.insert(name);
    if (ReadFile(output_ / name) == bytes) return;
    WriteFile(output_ / name, bytes);
    ++changed_;
  }

  // Tells whether an atlas has to be made anew: its recipe and the sizes and times of its files.
  static std::string StateOf(const AtlasRecipe& atlas) {
    std::string state = Cat("version ", kVersion, "\n");
    for (const Slice& slice : atlas.slices) {
      for (const std::string& name : slice.names) state += name + " ";
      for (int border : slice.borders) state += Cat(border, " ");
    }
    for (const Source& source : atlas.pictures) {
      state += Cat("\n", source.name, " ", source.detail, source.last ? " last" : "");
      for (const fs::path& layer : source.layers)
        state += Cat(" ", fs::file_size(layer), " ", fs::last_write_time(layer).time_since_epoch().count());
    }
    return state;
  }

  void MakeAtlas(const AtlasRecipe& recipe) {
    std::string place = engine::AtlasPlace(recipe.name), state = place + "pages.state", now = StateOf(recipe);
    if (ReadFile(output_ / state) != now) {
      std::vector<Pixels> pictures(recipe.pictures.size());
      ForAll(pictures.size(), [&](std::size_t i) { pictures[i] = Rasterise(recipe.pictures[i]); });
      for (const Size& size : kSizes) {
        Atlas atlas = Pack(recipe, pictures, size.shrink);
        ForAll(atlas.pages.size(), [&](std::size_t i) {
          const auto& page = atlas.pages[i];
          std::string packed(ZSTD_compressBound(page.size()), '\0');
          packed.resize(ZSTD_compress(packed.data(), packed.size(), page.data(), page.size(), 6));
          WriteFile(output_ / Cat(place, size.pages, i, ".page"), packed);
        });
        WriteFile(output_ / (place + size.list), engine::ToJson(atlas.file));
      }
      WriteFile(output_ / state, now);
      ++changed_;
    }
    made_.insert(state);
    for (const Size& size : kSizes) {
      engine::AtlasFile file;
      engine::FromJson(file, ReadFile(output_ / (place + size.list)));
      made_.insert(place + size.list);
      for (int page = 0; page < file.pages; ++page) made_.insert(Cat(place, size.pages, page, ".page"));
    }
  }

  void MakeFont(const FontRecipe& font) {
    fs::path state = output_ / (font.to + ".state");
    std::string now = Cat("version ", kVersion, " ", font.from.string(), " ", font.face, " ", font.letters);
    if (ReadFile(state) == now) return;
    std::string licence = ReadFile("/usr/share/doc/" + font.package + "/copyright");
    if (licence.empty())
      throw std::runtime_error(Cat("/usr/share/doc/", font.package, "/copyright: the font's licence is missing"));
    WriteFile(output_ / (font.to + ".license.txt"), licence);
    WriteFile(output_ / font.to, SubsetFont(font));
    WriteFile(state, now);
    ++changed_;
  }

  // Lists and objects alike: what stands between their first and last bracket.
  static std::string Joined(const Copy& copy) {
    std::string all = ReadFile(copy.from);
    for (const fs::path& file : copy.more) {
      std::string next = ReadFile(file);
      std::size_t begin = next.find_first_of("[{"), end = all.find_last_of("]}");
      if (begin == next.npos || end == all.npos) throw std::runtime_error(Cat(file.string(), ": it isn't JSON"));
      all = Cat(std::string_view(all).substr(0, end), ",", std::string_view(next).substr(begin + 1));
    }
    return all;
  }

  void CopyFile(const Copy& copy) {
    if (!copy.more.empty()) return Make(copy.to, Joined(copy));
    made_.insert(copy.to);
    fs::path to = output_ / copy.to;
    if (fs::exists(to) && fs::last_write_time(to) == fs::last_write_time(copy.from)) return;
    bool isText = to.extension() == ".json" || to.extension() == ".layout";
    WriteFile(to, isText ? MarkThaiWords(ReadFile(copy.from)) : ReadFile(copy.from));
    fs::last_write_time(to, fs::last_write_time(copy.from));
    ++changed_;
  }

  void MakeHotel(const Copy& hotel) {
    hotel::MapFiles map = hotel::MakeMap(hotel.from.string(), hotel.from.stem().string(), ReadFile(hotel.from));
    Make(hotel.to + ".layout", map.scene);
    Make(hotel.to + ".areas.json", map.areas);
  }

  void RemoveOthers() {  // what no source makes any more
    std::vector<fs::path> others;
    for (const auto& entry : fs::recursive_directory_iterator(output_))
      if (entry.is_regular_file() && !made_.contains(entry.path().lexically_relative(output_).generic_string()))
        others.push_back(entry.path());
    for (const fs::path& path : others) fs::remove(path);
  }

  fs::path content_, output_;
  Recipe recipe_;
  std::set<std::string> made_;  // all that belongs there, whether it has changed or not
  std::atomic<int> changed_ = 0;
  std::string problems_;
};

}  // namespace

void Build(const fs::path& content, const fs::path& output) {
  fs::create_directories(output);
  Builder(content, output).Run();
}

void MakeIcon(const fs::path& drawing, const fs::path& output) {
  constexpr int kSide = 128;
  const Pixels drawn = Rasterise({"icon", {drawing}});
  engine::Pixels icon{drawn.width, drawn.height, drawn.rgba};
  for (std::size_t i = 0; i < icon.rgba.size(); i += 4)
    for (std::size_t c = 0; c < 3; ++c)
      if (int alpha = icon.rgba[i + 3]) icon.rgba[i + c] = static_cast<std::uint8_t>(std::min(255, icon.rgba[i + c] * 255 / alpha));
  WriteFile(output, engine::WritePng(engine::Shrunk(icon, std::max(1, icon.width / kSide))));
}

std::string AsErrors(std::string_view lines) {
  std::string text;
  while (!lines.empty()) {
    std::string_view line = lines.substr(0, lines.find('\n'));
    lines.remove_prefix(std::min(line.size() + 1, lines.size()));
    std::size_t place = line.find(": ");
    text += place == line.npos ? Cat("error: ", line, "\n") : Cat(line.substr(0, place), ": error", line.substr(place), "\n");
  }
  return text;
}

}  // namespace content
