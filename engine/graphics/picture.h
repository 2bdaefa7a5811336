// Pictures by name: "btn_leaf_l", "waiter/head". They lie in atlases (pages of 2048 x 2048) that the build makes of
// content/pictures; a page is brought to the graphics card when one of its pictures is first drawn.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// Art is measured in pixels at 1920 x 1080, the game in canvas units of a 1365 x 768 canvas.
inline constexpr float kUnitsPerPixel = 768.0f / 1080.0f;

struct PageArea {
  std::uint16_t page = 0, x = 0, y = 0, width = 0, height = 0;  // pixels; y from the top
  std::uint8_t channel = 0;                                     // 1 .. 4: a letter in the page's red ... alpha
};

struct PictureData {
  std::string name;
  PageArea area;                                     // without the empty rim
  Vec2 size;                                         // of the whole picture, in canvas units
  Box shown;                                         // where the area lies, in canvas units from the picture's centre
  float left = 0, top = 0, right = 0, bottom = 0;    // borders that keep their size when it is stretched, in canvas units
  bool opaque = false;                               // covers all below it: drawn without blending
  const PictureData* next = nullptr;                 // further tiles of one that is larger than a page
};

class Picture {
 public:
  Picture() = default;
  explicit Picture(const PictureData* data) : data_(data) {}
  // Empty with a log line when there is none; a development build shows a striped box in its place.
  static Picture Named(std::string_view name);
  static bool Exists(std::string_view name);

  explicit operator bool() const { return data_ != nullptr; }
  const PictureData* operator->() const { return data_; }
  const PictureData* data() const { return data_; }
  bool operator==(const Picture&) const = default;

 private:
  const PictureData* data_ = nullptr;  // lives as long as the program
};
bool ReadText(std::string_view name, Picture& picture);  // "" or "none": no picture
std::string WhatIsWrong(std::string_view name, const Picture*);
void WriteText(const Picture& picture, std::string& out);

Picture WhitePicture();  // for boxes of one colour

// A picture made while the game runs, of premultiplied RGBA pixels, top row first. The same name replaces the old one.
Picture MakePicture(std::string_view name, int width, int height, const std::uint8_t* pixels);
Picture ReservePicture(std::string_view name, int width, int height);  // only its room, for what is drawn later
// PNG or JPEG bytes; empty with a log line when they are damaged, or a side has more than `mostSide` pixels.
Picture DecodePicture(std::string_view name, std::string_view bytes, unsigned mostSide = 16384);
void RemovePicture(std::string_view name);

std::vector<std::string_view> PictureNames();  // for messages and tools

bool AtlasExists(std::string_view name);   // now: it may come with a later pack
Picture PictureInAtlas(std::string_view atlas, std::string_view name);  // with or without its folder; empty when it has none
void UnloadAtlas(std::string_view name);  // frees its pages on the graphics card; they come back when one of its pictures is drawn
void RefreshAtlas(std::string_view name);  // its files are others now: all who hold its pictures show the new ones
void UnloadUnseenAtlases();  // all pages that the last frame didn't show
void UseSmallAtlases(bool small);  // with a quarter of the pixels, for devices with little memory

}  // namespace engine
