#include "engine/graphics/pages.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/graphics/shelves.h"

namespace engine {
namespace {

constexpr int kRim = 1;            // pixels around an area that repeat its edge, so that no neighbour shines through
constexpr int kWhite = 4;          // side of the white area in the upper right corner of a page with letters
constexpr int kSpareLayers = 1;    // so many free ones are worth a smaller array

struct Page {
  std::function<bool(std::uint8_t*)> load;                          // of an atlas
  std::unique_ptr<std::uint8_t, void (*)(void*)> pixels{nullptr, std::free};  // of what is made while the game runs
  int rows = 0;                                                     // that were ever written
  int layer = -1;
  bool seen = false;                                                // in this frame
};
struct Sheet {  // what is made while the game runs: pictures fill a page of their own, letters one of its four channels
  std::uint16_t page;
  std::uint8_t channel;  // 1 .. 4; 0: all
  Shelves shelves{channel ? kPageSize - kWhite - 2 * kRim : kPageSize};
};

std::vector<Page> g_pages;
std::vector<Sheet> g_sheets;

unsigned g_texture = 0;
int g_room = 0;                         // layers of the texture
std::vector<int> g_layers;              // the page in each; -1: free
std::vector<std::uint16_t> g_coming;    // have a layer, but aren't on the card yet
std::vector<PageArea> g_written;        // in pages that are

// Another array with what is on the card; `closes` leaves out free layers.
void Rebuild(int room, bool closes) {
  unsigned texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, kPageSize, kPageSize, room);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (g_texture) {
    int bound = 0, to = 0;
    unsigned from = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
    glGenFramebuffers(1, &from);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    for (int layer = 0; layer < g_room; ++layer) {
      int page = g_layers[layer];
      if (page >= 0) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, g_texture, 0, layer);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, to, 0, 0, kPageSize, kPageSize);
      }
      if (page < 0 && closes) continue;
      g_layers[to] = page;
      if (page >= 0) g_pages[page].layer = to;
      ++to;
    }
    if (closes) g_layers.resize(to);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(bound));
    glDeleteFramebuffers(1, &from);
    glDeleteTextures(1, &g_texture);
  }
  g_texture = texture;
  g_room = room;
}

void Upload(const Page& page, int x, int y, int width, int height, const std::uint8_t* pixels) {
  glPixelStorei(GL_UNPACK_ROW_LENGTH, kPageSize);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, page.layer, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                  pixels + (std::size_t{kPageSize} * y + x) * 4);
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

struct Rgba {
  std::uint8_t channels[4];
};
template <class Pixel>
void Write(const PageArea& area, const Pixel* from, int perRow, Pixel* page, int step) {
  for (int y = -kRim; y < area.height + kRim; ++y) {
    const Pixel* row = from + std::ptrdiff_t{perRow} * std::clamp(y, 0, area.height - 1);
    Pixel* to = page + (std::size_t{kPageSize} * (area.y + y) + area.x) * step;
    to[-step] = row[0];
    for (int x = 0; x < area.width; ++x) to[x * step] = row[x];
    to[area.width * step] = row[area.width - 1];
  }
}

PageArea Reserve(int width, int height, bool letters) {
  if (width <= 0 || height <= 0 || width > kLargestArea || height > kLargestArea) return {};
  for (Sheet& sheet : g_sheets) {
    int x, y;
    if ((sheet.channel > 0) != letters || !sheet.shelves.Take(width + 2 * kRim, height + 2 * kRim, x, y)) continue;
    auto& pixels = g_pages[sheet.page].pixels;
    if (!pixels) pixels.reset(static_cast<std::uint8_t*>(std::calloc(kPageBytes, 1)));  // takes memory only where it is written
    auto number = [](int n) { return static_cast<std::uint16_t>(n); };
    return {sheet.page, number(x + kRim), number(y + kRim), number(width), number(height), sheet.channel};
  }
  std::uint16_t page = AddPage(nullptr);
  for (std::uint8_t channel = letters ? 1 : 0; channel <= (letters ? 4 : 0); ++channel) g_sheets.push_back({page, channel});
  return Reserve(width, height, letters);
}

}  // namespace

std::uint16_t AddPage(std::function<bool(std::uint8_t*)> load) {
  g_pages.push_back({std::move(load)});
  return static_cast<std::uint16_t>(g_pages.size() - 1);
}

void FreePage(std::uint16_t page) {
  int& layer = g_pages[page].layer;
  if (layer >= 0) g_layers[layer] = -1;
  layer = -1;
  std::erase(g_coming, page);
  std::erase_if(g_written, [=](const PageArea& area) { return area.page == page; });
}

void FreeUnseenPages() {
  for (std::size_t page = 0; page < g_pages.size(); ++page)
    if (g_pages[page].load && !g_pages[page].seen) FreePage(static_cast<std::uint16_t>(page));
}

int LayerOf(std::uint16_t page) {
  Page& p = g_pages[page];
  p.seen = true;
  if (p.layer >= 0) return p.layer;
  auto free = std::find(g_layers.begin(), g_layers.end(), -1);
  if (free == g_layers.end()) free = g_layers.insert(free, -1);
  *free = page;
  g_coming.push_back(page);
  return p.layer = static_cast<int>(free - g_layers.begin());
}

void BindPages() {
  glActiveTexture(GL_TEXTURE0);
  if (int layers = static_cast<int>(g_layers.size()); layers > g_room) Rebuild(layers, false);
  glBindTexture(GL_TEXTURE_2D_ARRAY, g_texture);
  std::unique_ptr<std::uint8_t, void (*)(void*)> loaded(nullptr, std::free);
  for (std::uint16_t id : g_coming) {
    const Page& page = g_pages[id];
    if (!page.load) {
      if (page.pixels) Upload(page, 0, 0, kPageSize, page.rows, page.pixels.get());
      continue;
    }
    if (!loaded) loaded.reset(static_cast<std::uint8_t*>(std::malloc(kPageBytes)));
    if (!page.load(loaded.get())) std::fill_n(loaded.get(), kPageBytes, std::uint8_t{0});
    Upload(page, 0, 0, kPageSize, kPageSize, loaded.get());
  }
  g_coming.clear();
  for (const PageArea& a : g_written)
    Upload(g_pages[a.page], a.x - kRim, a.y - kRim, a.width + 2 * kRim, a.height + 2 * kRim, g_pages[a.page].pixels.get());
  g_written.clear();
}

void TidyPages() {
  for (Page& page : g_pages) page.seen = false;
  int used = static_cast<int>(std::count_if(g_layers.begin(), g_layers.end(), [](int page) { return page >= 0; }));
  if (g_texture && g_coming.empty() && g_room - used > kSpareLayers) Rebuild(std::max(1, used), true);
}

PageArea ReserveArea(int width, int height) { return Reserve(width, height, false); }
PageArea ReserveGlyphArea(int width, int height) { return Reserve(width, height, true); }

PageArea WhiteArea() {
  static const PageArea white = [] {
    const PageArea letter = ReserveGlyphArea(1, 1);  // now there is a page for them
    ReleaseArea(letter);
    const PageArea area{letter.page, kPageSize - kRim - kWhite, kRim, kWhite, kWhite};
    std::uint8_t pixels[kWhite * kWhite * 4];
    std::fill(std::begin(pixels), std::end(pixels), std::uint8_t{255});
    WriteArea(area, pixels, kWhite);
    return area;
  }();
  return white;
}

void WriteArea(const PageArea& area, const std::uint8_t* pixels, int perRow) {
  if (!area.width) return;
  Page& page = g_pages[area.page];
  if (area.channel) Write(area, pixels, perRow, page.pixels.get() + area.channel - 1, 4);
  else Write(area, reinterpret_cast<const Rgba*>(pixels), perRow, reinterpret_cast<Rgba*>(page.pixels.get()), 1);
  page.rows = std::max(page.rows, area.y + area.height + kRim);
  if (page.layer >= 0) g_written.push_back(area);
}

void CopyTargetTo(const PageArea& area, int x, int y) {
  int layer = LayerOf(area.page);
  BindPages();
  constexpr int kShifts[][2] = {{-kRim, 0}, {kRim, 0}, {0, -kRim}, {0, kRim}, {0, 0}};  // the rim first
  for (auto [right, down] : kShifts)
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, area.x + right, area.y + down, layer, x, y, area.width, area.height);
}

void ReleaseArea(const PageArea& area) {
  for (Sheet& sheet : g_sheets) {
    if (!area.width || sheet.page != area.page || sheet.channel != area.channel) continue;
    sheet.shelves.Give(area.x - kRim, area.y - kRim, area.width + 2 * kRim);
    if (area.channel || !sheet.shelves.Empty()) return;
    FreePage(area.page);
    g_pages[area.page].pixels = nullptr;
    g_pages[area.page].rows = 0;
    return;
  }
}

void ForgetPagesOnDevice() {
  g_texture = 0;
  g_room = 0;
  g_layers.clear();
  g_coming.clear();
  g_written.clear();
  for (Page& page : g_pages) page.layer = -1;
}

int PagesOnDevice() { return g_room; }

}  // namespace engine
