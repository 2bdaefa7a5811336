// Texts as placed letters: lines, wrapping, colour tags, links, and where the caret stands.
//
//   <color=#FF7F6B>red</color>   <color=#FF7F6B80>   <a href=url>tap me</a>
// A tag that is cut off, unknown or closes nothing shows as it stands.
#pragma once

#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/base/text.h"

namespace engine {

class Font;

ENUM(TextAlign, Left, Centre, Right);

struct TextFormat {
  float size = 34;                                       // of an em, in the units of the result
  float width = std::numeric_limits<float>::infinity();  // wraps there
  TextAlign align = TextAlign::Left;
  float lineSpacing = 1;
  float letterSpacing = 0;  // ems
  bool tags = true;
  bool operator==(const TextFormat&) const = default;
};

struct PlacedGlyph {
  Font* font;
  std::uint32_t index;
  int colour;
  Vec2 pen;
};
struct TextLink {
  std::string address;
  std::vector<Box> places;  // one a line
};

// (0, 0) lies at the top; left, in the middle or right, as the lines are aligned. y goes up, so all lies
// below 0.
class TextLayout {
 public:
  static constexpr int kPlain = -1, kLink = -2;  // colours of letters that no tag colours
  std::vector<PlacedGlyph> glyphs;
  std::vector<Colour> colours;
  std::vector<TextLink> links;
  Vec2 size;
  float em = 0, lineHeight = 0;
  int lines = 0;
  bool cutsWord = false;  // one is longer than a line

  void Clear();  // keeps its memory

  // For input fields; bytes of the text without its tags.
  Vec2 PositionOf(std::size_t byte) const;  // the caret before it, on the letters' baseline
  std::size_t ByteAt(Vec2 position) const;  // the caret place nearest to it

 private:
  friend class TextLayouter;
  struct Stop {
    std::size_t byte;
    int line;
    Vec2 place;
  };
  std::vector<Stop> stops_;
};

TextLayout LayOutText(std::string_view text, const TextFormat& format);
void LayOutText(std::string_view text, const TextFormat& format, TextLayout& layout);  // in the memory of another one

}  // namespace engine
