// The fonts of content/fonts/fonts.json: each language has one that is asked first. Letters that it lacks come from the font
// that has the longest stretch of them, so a Japanese name shows in an English sentence, and all in one hand.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/base/assets.h"
#include "engine/graphics/picture.h"

struct hb_font_t;

namespace engine {

// A letter as distances to its edge, one for all sizes: kGlyphPixels per em, the edge at 0.5, and
// kGlyphSpread pixels from there to 0 and 1.
inline constexpr float kGlyphPixels = 48, kGlyphSpread = 10;
struct Glyph {
  PageArea area;   // empty for a blank
  float left = 0;  // from the pen to the area's lower left corner, in ems
  float bottom = 0;
  bool isDrawn = false;  // nobody asked for it before
};

class Font {
 public:
  virtual ~Font() = default;
  virtual bool Has(char32_t letter) const = 0;
  virtual const Glyph& GlyphAt(std::uint32_t index) = 0;  // drawn when it is first asked for
  virtual hb_font_t* Shaper() const = 0;                  // counts in kShaperEm parts of an em

  float thicken = 0;        // ems that each side of a letter grows
  float middle = 0.35f;     // ems from the baseline up to the middle of what is written
  float lineHeight = 1.4f;  // ems
};
inline constexpr int kShaperEm = 1 << 14;

// Throws std::runtime_error when the bytes are no font.
std::unique_ptr<Font> MakeFont(Bytes bytes);

void SetTextLanguage(std::string_view code);  // "en", "ru", "jp" ...
std::string_view TextLanguage();
std::uint32_t TextLanguageChanges();  // what was laid out before a change is laid out anew

struct FontRun {
  Font* font;       // nullptr: there is no font at all
  std::size_t end;  // of the letters that it draws
};
FontRun FontFor(std::u32string_view letters, std::size_t from);
void ForgetFonts();

}  // namespace engine
