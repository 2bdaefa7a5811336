// Texts as placed letters: lines, wrapping, colour tags, links, and where the caret stands.
//
//   <color=#FF7F6B>red</color>   <color=#FF7F6B80>   <a href=url>tap me</a>
// A tag that is cut off or unknown shows as it stands.
#pragma once

#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/base/text.h"

namespace engine {

struct Glyph;
class Font;

ENUM(TextAlign, Left, Centre, Right);

struct TextFormat {
  float size = 34;  // of an em, in the units of the result
  float width = std::numeric_limits<float>::infinity();  // wraps there
  TextAlign align = TextAlign::Left;
  float lineSpacing = 1;
  bool tags = true;
};

struct PlacedGlyph {
  const Glyph* glyph;
  const Font* font;
  Vec2 pen;                // y up from the first line's top, so all are negative
  int colour = -1;         // of TextLayout::colours; -1: the text's own
};
struct TextLink {
  std::string address;
  std::vector<Box> places;  // one a line
};

class TextLayout {
 public:
  std::vector<PlacedGlyph> glyphs;
  std::vector<Colour> colours;
  std::vector<TextLink> links;
  Vec2 size;      // of the whole text; lines are aligned within its width
  int lines = 0;

  // For input fields; bytes of the text without its tags.
  Vec2 PositionOf(std::size_t byte) const;   // the caret before it: left end of the line's foot
  std::size_t ByteAt(Vec2 position) const;   // the caret place nearest to it

 private:
  friend class TextLayouter;
  struct Stop {
    std::size_t byte;
    Vec2 place;
  };
  std::vector<Stop> stops_;
  float lineHeight_ = 0;
};

TextLayout LayOutText(std::string_view text, const TextFormat& format);

}  // namespace engine
