// compile_content CONTENT OUTPUT: makes the game's assets of the authored files, as CONTENT/build.txt says. Does only what has
// changed since the last time.
#include <zstd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <set>
#include <thread>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "tools/content/atlas.h"
#include "tools/content/font_subset.h"
#include "tools/hotel/hotel.h"

namespace content {
namespace {

using engine::Cat;
constexpr int kVersion = 3;  // raise it when the same sources give other files

std::string ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Written aside first: a stopped build leaves no half file that looks whole.
void WriteFile(const fs::path& path, std::string_view bytes) {
  fs::create_directories(path.parent_path());
  fs::path aside = path.string() + ".part";
  std::ofstream file(aside, std::ios::binary);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  file.close();
  if (!file) throw std::runtime_error(Cat("can't write ", path.string()));
  fs::rename(aside, path);
}

bool WriteIfNew(const fs::path& path, std::string_view bytes) {
  if (ReadFile(path) == bytes) return false;
  WriteFile(path, bytes);
  return true;
}

// Runs the call for 0 .. count - 1 on all processors; the first error ends it.
template <class F>
void ForAll(std::size_t count, F call) {
  std::atomic<std::size_t> next = 0;
  std::exception_ptr error;
  std::atomic_flag failed;
  std::vector<std::thread> threads;
  for (unsigned t = 0; t < std::max(1u, std::thread::hardware_concurrency()); ++t)
    threads.emplace_back([&] {
      for (std::size_t i; (i = next++) < count;) {
        try {
          call(i);
        } catch (...) {
          if (!failed.test_and_set()) error = std::current_exception();
          next = count;
        }
      }
    });
  for (std::thread& thread : threads) thread.join();
  if (error) std::rethrow_exception(error);
}

// Tells whether an atlas has to be made anew: its recipe and the sizes and times of its files.
std::string StateOf(const AtlasRecipe& atlas) {
  std::string state = Cat("version ", kVersion, "\n");
  for (const Slice& slice : atlas.slices) {
    for (const std::string& name : slice.names) state += name + " ";
    for (int border : slice.borders) state += Cat(border, " ");
  }
  for (const Source& source : atlas.pictures)
    for (const fs::path& layer : source.layers)
      state += Cat("\n", source.name, " ", fs::file_size(layer), " ", fs::last_write_time(layer).time_since_epoch().count());
  return state;
}

void MakeAtlas(const AtlasRecipe& recipe, const fs::path& folder) {
  std::vector<Pixels> pictures(recipe.pictures.size());
  ForAll(pictures.size(), [&](std::size_t i) { pictures[i] = Rasterise(recipe.pictures[i].layers); });
  Atlas atlas = Pack(recipe, pictures);
  ForAll(atlas.pages.size(), [&](std::size_t i) {
    const auto& page = atlas.pages[i];
    std::string packed(ZSTD_compressBound(page.size()), '\0');
    packed.resize(ZSTD_compress(packed.data(), packed.size(), page.data(), page.size(), 6));
    WriteFile(folder / Cat(recipe.name, "_", i, ".page"), packed);
  });
  WriteFile(folder / (recipe.name + ".json"), engine::ToJson(atlas.file));
}

int Compile(const fs::path& content, const fs::path& output) {
  auto start = std::chrono::steady_clock::now();
  Recipe recipe = ReadRecipe(content);
  std::set<std::string> wanted = {"atlas/index.json"};
  std::atomic<int> made = 0;

  std::vector<std::string> names;
  for (const AtlasRecipe& atlas : recipe.atlases) {
    names.push_back(atlas.name);
    fs::path state = output / "atlas" / (atlas.name + ".state");
    std::string now = StateOf(atlas);
    if (ReadFile(state) != now) {
      std::printf("  atlas %s: %zu pictures\n", atlas.name.c_str(), atlas.pictures.size());
      std::fflush(stdout);
      MakeAtlas(atlas, output / "atlas");
      WriteFile(state, now);
      ++made;
    }
    engine::AtlasFile file;
    engine::FromJson(file, ReadFile(output / "atlas" / (atlas.name + ".json")));
    for (const char* ending : {".json", ".state"}) wanted.insert(Cat("atlas/", atlas.name, ending));
    for (int page = 0; page < file.pages; ++page) wanted.insert(Cat("atlas/", atlas.name, "_", page, ".page"));
  }
  ForAll(recipe.fonts.size(), [&](std::size_t i) {
    const FontRecipe& font = recipe.fonts[i];
    fs::path state = output / (font.to + ".state");
    std::string now = Cat("version ", kVersion, " ", font.from.string(), " ", font.face, " ", font.letters);
    if (ReadFile(state) == now) return;
    std::string licence = ReadFile("/usr/share/doc/" + font.package + "/copyright");
    if (licence.empty()) throw std::runtime_error(Cat("the licence of the package ", font.package, " is missing"));
    WriteFile(output / (font.to + ".license.txt"), licence);
    WriteFile(output / font.to, SubsetFont(font));
    WriteFile(state, now);
    ++made;
  });
  for (const FontRecipe& font : recipe.fonts) {
    for (const char* ending : {"", ".state", ".license.txt"}) wanted.insert(font.to + ending);
  }

  WriteIfNew(output / "atlas/index.json", engine::ToJson(names));

  for (const Copy& copy : recipe.copies) {
    fs::path to = output / copy.to;
    wanted.insert(copy.to);
    if (fs::exists(to) && fs::file_size(to) == fs::file_size(copy.from) && fs::last_write_time(to) == fs::last_write_time(copy.from)) continue;
    fs::create_directories(to.parent_path());
    fs::copy_file(copy.from, to, fs::copy_options::overwrite_existing);
    fs::last_write_time(to, fs::last_write_time(copy.from));
    ++made;
  }

  for (const Copy& hotel : recipe.hotels) {
    for (const char* ending : {".layout", ".areas.json"}) wanted.insert(hotel.to + ending);
    std::string file = hotel.from.lexically_relative(content).generic_string();
    hotel::MapFiles map = hotel::MakeMap(file, hotel.from.stem().string(), ReadFile(hotel.from));
    made += WriteIfNew(output / (hotel.to + ".layout"), map.scene) + WriteIfNew(output / (hotel.to + ".areas.json"), map.areas);
  }

  std::vector<fs::path> stale;  // what no source makes any more
  for (const auto& entry : fs::recursive_directory_iterator(output))
    if (entry.is_regular_file() && !wanted.contains(entry.path().lexically_relative(output).generic_string())) stale.push_back(entry.path());
  for (const fs::path& path : stale) fs::remove(path);
  if (made) {
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("  content: %d made anew in %.1f s\n", made.load(), seconds);
  }
  return 0;
}

}  // namespace
}  // namespace content

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "compile_content CONTENT OUTPUT\n");
    return 2;
  }
  try {
    std::filesystem::create_directories(words[2]);
    return content::Compile(words[1], words[2]);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "content: error: %s\n", e.what());
    return 1;
  }
}
