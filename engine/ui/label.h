// A line or paragraph of text in its node's rectangle.
//
//   Title size=600,64 + Label term=UI_notice_title style=title
//
// `term` is a key whose text comes in the player's language; `text` stands as it is. Sizes and colours come from the style
// (content/ui/text_styles.json) unless the label has its own.
#pragma once

#include <functional>

#include "engine/base/describe.h"
#include "engine/graphics/picture.h"
#include "engine/scene/component.h"
#include "engine/text/text_layout.h"
#include "engine/ui/measured.h"

namespace engine {

struct TextStyle {
  DESCRIBED(TextStyle);
  FIELD(float, size, 24);         // canvas units
  FIELD(Colour, colour);
  FIELD(Colour, outline);
  FIELD(float, outlineWidth);     // share of the size
  FIELD(Colour, shadow);
  FIELD(float, shadowDrop);       // share of the size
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
  FIELD(float, alpha, 1);
  FIELD(TextAlign, align, TextAlign::Centre);
  FIELD(TextPlace, place, TextPlace::Middle);
  FIELD(bool, wraps);                          // at the node's width
  FIELD(bool, shrinks, true);                  // until it fits the node, to half its size at the least
  FIELD(bool, tags, true);
  FIELD(float, lineSpacing, 1);

 public:
  void SetText(std::string literal);
  void SetTerm(std::string key);
  const std::string& Shown() const;            // in the player's language
  std::string LinkAt(Vec2 point) const;        // the address of the link at a point of the node; "" when there is none

  const TextLayout& Layout() const;            // as drawn last
  Vec2 Origin() const;                         // of the layout, in the node's units: its upper left corner
  void Draw(Painter& painter) override;
  Vec2 PreferredSize(float availableWidth) override;

 private:
  float WantedSize() const;
  void LayOut(Vec2 room) const;
  struct Made {  // what a layout was made of; the same gives the same
    Made() = default;
    Made(const std::string& text, float size, Vec2 room, const Label& label);
    bool Is(const std::string& text, float size, Vec2 room, const Label& label) const;
    std::string text;
    float size = 0, lineSpacing = 0;
    Vec2 room;
    std::uint32_t language = 0;
    TextAlign align = TextAlign::Left;
    bool wraps = false, shrinks = false, tags = false;
  };
  mutable Made made_, measured_;
  mutable Vec2 measuredSize_;
  mutable TextLayout layout_;
  mutable float drawnSize_ = 0;
  mutable std::string termText_, termOf_;
  mutable std::uint32_t termLanguage_ = 0;
};

// Gives the text of a key in the player's language; the localisation sets it. Without one the key itself shows.
void SetTermSource(std::function<std::string(const std::string& key)> source);

}  // namespace engine
