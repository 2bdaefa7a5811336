// The fonts of content/fonts/fonts.json: one a script, and each language has one that is asked first. A letter that this one
// lacks comes from the first that has it, so a Japanese name shows in an English sentence.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/picture.h"

struct hb_font_t;

namespace engine {

// A letter as distances to its edge, one for all sizes: kGlyphPixels per em, the edge at 0.5, and kGlyphSpread pixels from
// there to 0 and 1.
inline constexpr float kGlyphPixels = 48, kGlyphSpread = 10;
struct Glyph {
  PageArea area;    // empty for a blank
  float left = 0;   // from the pen to the area's lower left corner, in ems
  float bottom = 0;
};

class Font {
 public:
  virtual ~Font() = default;
  virtual bool Has(char32_t letter) const = 0;
  virtual const Glyph& GlyphAt(std::uint32_t index) = 0;  // made when it is first asked for
  virtual hb_font_t* Shaper() = 0;
  float thicken = 0;  // ems that each side of a letter grows
  float ascent = 1, descent = 0.25f;  // ems of ink above and below the line
};

// Throws std::runtime_error when the bytes are no font.
std::unique_ptr<Font> MakeFont(std::string bytes);

void SetTextLanguage(std::string_view code);  // "en", "ru", "jp" ...
std::string_view TextLanguage();
std::uint32_t TextLanguageChanges();  // what was laid out before a change is laid out anew
Font* FontFor(char32_t letter);       // never nullptr once any font is there
void ForgetFonts();

}  // namespace engine
