#include "engine/graphics/pages.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstring>

#include "engine/base/log.h"
#include "engine/graphics/device.h"

namespace engine {
namespace {

struct Page {
  std::function<PagePixels()> load;  // empty: made while the game runs
  int layer = -1;
};
struct Shelf {  // a row of pictures of similar height in a page made while the game runs
  std::uint16_t page;
  int y, height, used;
};

std::vector<Page> g_pages;
std::vector<bool> g_layers;  // which are taken
unsigned g_texture = 0;

std::vector<Shelf> g_shelves;
std::vector<int> g_areas;     // how many areas a page holds
std::vector<std::pair<PageArea, std::vector<std::uint8_t>>> g_waiting;  // written before the device was open

void MakeArray(int layers) {
  unsigned texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, kPageSize, kPageSize, layers);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (g_texture) {  // what is on the card moves over
    int bound = 0;
    unsigned from = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
    glGenFramebuffers(1, &from);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    for (int layer = 0; layer < static_cast<int>(g_layers.size()); ++layer) {
      if (!g_layers[layer]) continue;
      glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, g_texture, 0, layer);
      glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, kPageSize, kPageSize);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(bound));
    glDeleteFramebuffers(1, &from);
    glDeleteTextures(1, &g_texture);
  }
  g_texture = texture;
  g_layers.resize(layers);
}

int TakeLayer() {
  auto free = std::find(g_layers.begin(), g_layers.end(), false);
  if (free == g_layers.end()) {
    std::size_t before = g_layers.size();
    MakeArray(static_cast<int>(before + std::max<std::size_t>(2, before / 2)));
    free = g_layers.begin() + before;
  }
  *free = true;
  return static_cast<int>(free - g_layers.begin());
}

void Upload(const PageArea& area, const std::uint8_t* pixels) {
  int layer = LayerOf(area.page);
  BindPages();
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, area.x, area.y, layer, area.width, area.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

}  // namespace

std::uint16_t AddPage(std::function<PagePixels()> load) {
  g_pages.push_back({std::move(load)});
  g_areas.push_back(0);
  return static_cast<std::uint16_t>(g_pages.size() - 1);
}

void FreePage(std::uint16_t page) {
  int& layer = g_pages[page].layer;
  if (layer >= 0) g_layers[layer] = false;
  layer = -1;
}

int LayerOf(std::uint16_t page) {
  Page& p = g_pages[page];
  if (p.layer >= 0) return p.layer;
  PagePixels pixels = p.load ? p.load() : PagePixels();
  pixels.resize(std::size_t{kPageSize} * kPageSize * 4);
  p.layer = TakeLayer();
  BindPages();
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, p.layer, kPageSize, kPageSize, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return p.layer;
}

void BindPages() {
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, g_texture);
  for (auto& [area, pixels] : std::exchange(g_waiting, {})) Upload(area, pixels.data());
}

PageArea ReserveArea(int width, int height) {
  constexpr int kGap = 1;  // so that no picture shows the rim of its neighbour
  if (width <= 0 || height <= 0 || width > kPageSize || height > kPageSize) return {};
  int taken = width + kGap;
  for (Shelf& shelf : g_shelves) {
    if (height > shelf.height || height * 4 < shelf.height * 3 || shelf.used + width > kPageSize) continue;
    PageArea area{shelf.page, static_cast<std::uint16_t>(shelf.used), static_cast<std::uint16_t>(shelf.y),
                  static_cast<std::uint16_t>(width), static_cast<std::uint16_t>(height)};
    shelf.used += taken;
    ++g_areas[shelf.page];
    return area;
  }
  int page = -1, y = 0;
  for (std::size_t p = 0; p < g_pages.size() && page < 0; ++p) {
    if (g_pages[p].load) continue;
    int end = 0;
    for (const Shelf& s : g_shelves)
      if (s.page == p) end = std::max(end, s.y + s.height + kGap);
    if (end + height <= kPageSize) page = static_cast<int>(p), y = end;
  }
  if (page < 0) page = AddPage(nullptr);
  g_shelves.push_back({static_cast<std::uint16_t>(page), y, std::min(height + height / 8, kPageSize - y), 0});
  return ReserveArea(width, height);
}

void WriteArea(const PageArea& area, const std::uint8_t* pixels) {
  if (!area.width) return;
  if (DeviceIsOpen()) return Upload(area, pixels);
  g_waiting.emplace_back(area, std::vector(pixels, pixels + std::size_t{area.width} * area.height * 4));
}

void ReleaseArea(const PageArea& area) {
  if (!area.width || --g_areas[area.page] > 0) return;
  std::erase_if(g_shelves, [&](const Shelf& s) { return s.page == area.page; });
}

void ForgetPagesOnDevice() {
  g_texture = 0;
  g_layers.clear();
  for (Page& page : g_pages) page.layer = -1;
}

}  // namespace engine
