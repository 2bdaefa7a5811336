// A line or paragraph of text in its node's rectangle (docs/text.md).
//
//   Title size=600,64 + Label term=UI_notice_title style=title
//
// `term` is a key whose text comes in the player's language; `text` stands as it is. Size and colours come from the style
// (content/ui/text_styles.json) unless the label has its own.
#pragma once

#include <functional>

#include "engine/base/describe.h"
#include "engine/graphics/picture.h"
#include "engine/scene/node.h"
#include "engine/text/text_layout.h"
#include "engine/ui/measured.h"

namespace engine {

struct TextStyle {
  DESCRIBED(TextStyle);
  FIELD(float, size, 24);                           // canvas units
  FIELD(Colour, colour);
  FIELD(Colour, link, 0.184f, 0.365f, 0.659f, 1);
  FIELD(Colour, outline, 0, 0, 0, 0);               // clear: none
  FIELD(float, outlineWidth, 0.085f);               // share of the size
  FIELD(float, leastOutline, 4 * kUnitsPerPixel);   // canvas units
  FIELD(Colour, shadow, 0, 0, 0, 0);                // clear: none
  FIELD(float, shadowDrop, 0.06f);                  // share of the size
  FIELD(float, letterSpacing, 0.014f);              // share of the size
};
const TextStyle& TextStyleNamed(const std::string& name);  // the first of the table, with a log line, when there is none

ENUM(TextPlace, Top, Middle, Bottom);

class Label : public Component, public Measured {
  DESCRIBED(Label, Component);
  FIELD(std::string, text);
  FIELD(std::string, term);
  FIELD(std::string, style, "row");
  FIELD(float, size);                          // 0: the style's
  FIELD(Colour, colour, 0, 0, 0, 0);           // clear: the style's
  FIELD(Colour, outline, 0, 0, 0, 0);          // clear: the style's
  FIELD(float, alpha, 1);
  FIELD(TextAlign, align, TextAlign::Centre);
  FIELD(TextPlace, place, TextPlace::Middle);
  FIELD(bool, wraps);                          // at the node's width
  FIELD(bool, shrinks, true);                  // until it fits the node, to half its size at the least
  FIELD(bool, tags, true);
  FIELD(float, lineSpacing, 1);

 public:
  void SetText(std::string_view literal);
  void SetTerm(std::string key);
  const std::string& Shown() const;            // in the player's language
  std::string LinkAt(Vec2 point) const;        // the address of the link at a point of the node; "" when there is none

  const TextLayout& Layout() const { return LayOut(node->Size()); }
  Vec2 Origin() const { return OriginIn(node->Rectangle()); }  // of the layout, in the node's units
  void Check(std::vector<std::string>& wrong) const override;
  void Draw(Painter& painter) override;
  Vec2 PreferredSize(float availableWidth) override;

 private:
  struct Basis {  // what a layout was made of: the same gives the same
    std::string text;
    TextFormat format;
    Vec2 room;
    std::uint32_t language = 0;
    bool Changes(const std::string& newText, const TextFormat& newFormat, Vec2 newRoom);
  };
  TextFormat Format(float width) const;
  const TextLayout& LayOut(Vec2 room) const;
  Vec2 OriginIn(Box box) const;
  mutable Basis drawnOf_, measuredOf_;
  mutable TextLayout layout_;
  mutable Vec2 measured_;
  mutable std::string termText_, termOf_;
  mutable std::uint32_t termState_ = 0;
};

// Gives the text of a key in the player's language; the localisation sets it, and again when it has read new texts. Without
// one the key itself shows.
void SetTermSource(std::function<std::string(const std::string& key)> source);

}  // namespace engine
