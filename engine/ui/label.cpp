#include "engine/ui/label.h"

#include <algorithm>

#include "engine/base/assets.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/graphics/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/text/font.h"

namespace engine {

COMPONENT(Label);

static std::function<std::string(const std::string&)> g_terms;
void SetTermSource(std::function<std::string(const std::string&)> source) { g_terms = std::move(source); }

const TextStyle& TextStyleNamed(const std::string& name) {
  static OrderedMap<std::string, TextStyle> styles;
  static std::size_t sources = 0;
  if (sources != AssetSourceCount()) {
    sources = AssetSourceCount();
    OrderedMap<std::string, TextStyle> read;
    Bytes text = LoadAsset("ui/text_styles.json");
    JsonResult result = text ? FromJson(read, *text) : JsonResult{"it is missing", {}};
    if (!result) LogError("ui/text_styles.json: ", result.error);
    styles = std::move(read);
    if (styles.empty()) styles["row"];
  }
  if (const TextStyle* style = styles.Find(name)) return *style;
  LogError("there is no text style ", name);
  return styles[name] = styles.begin()->second;  // told once
}

void Label::SetText(std::string literal) {
  term.clear();
  text = std::move(literal);
}
void Label::SetTerm(std::string key) { term = std::move(key); }

const std::string& Label::Shown() const {
  if (term.empty()) return text;
  if (termOf_ != term || termLanguage_ != TextLanguageChanges()) {
    termOf_ = term;
    termLanguage_ = TextLanguageChanges();
    termText_ = g_terms ? g_terms(term) : term;
  }
  return termText_;
}

float Label::WantedSize() const { return size > 0 ? size : TextStyleNamed(style).size; }

Label::Made::Made(const std::string& text, float size, Vec2 room, const Label& label)
    : text(text), size(size), lineSpacing(label.lineSpacing), room(room), language(TextLanguageChanges()), align(label.align),
      wraps(label.wraps), shrinks(label.shrinks), tags(label.tags) {}
bool Label::Made::Is(const std::string& t, float s, Vec2 r, const Label& label) const {
  return text == t && size == s && room == r && language == TextLanguageChanges() && align == label.align && wraps == label.wraps &&
         shrinks == label.shrinks && tags == label.tags && lineSpacing == label.lineSpacing;
}

void Label::LayOut(Vec2 room) const {
  const std::string& shown = Shown();
  float wanted = WantedSize();
  if (made_.Is(shown, wanted, room, *this)) return;
  made_ = Made(shown, wanted, room, *this);
  TextFormat format;
  format.align = align;
  format.lineSpacing = lineSpacing;
  format.tags = tags;
  if (wraps && room.x > 0) format.width = room.x;
  for (float share = 1;; share -= 0.05f) {
    format.size = drawnSize_ = wanted * share;
    layout_ = LayOutText(shown, format);
    bool fits = layout_.size.x <= room.x + 0.5f && (!wraps || layout_.size.y <= room.y + 0.5f);
    if (fits || !shrinks || room.x <= 0 || share <= 0.5f) return;
    if (!wraps) share = std::clamp(room.x / layout_.size.x * share, 0.5f, share) + 0.0499f;  // one step gets there
  }
}

const TextLayout& Label::Layout() const {
  LayOut(node->Size());
  return layout_;
}

Vec2 Label::Origin() const {
  Box box = node->Rectangle();
  Vec2 free = box.size() - Layout().size;
  float x = align == TextAlign::Left ? 0 : align == TextAlign::Centre ? free.x / 2 : free.x;
  float y = place == TextPlace::Top ? 0 : place == TextPlace::Middle ? free.y / 2 : free.y;
  return {box.min.x + x, box.max.y - y};
}

Vec2 Label::PreferredSize(float availableWidth) {
  const std::string& shown = Shown();
  float wanted = WantedSize();
  Vec2 room = {wraps ? availableWidth : 0, 0};
  if (measured_.Is(shown, wanted, room, *this)) return measuredSize_;
  TextFormat format{.size = wanted, .lineSpacing = lineSpacing, .tags = tags};
  if (wraps) format.width = availableWidth;
  measured_ = Made(shown, wanted, room, *this);
  return measuredSize_ = LayOutText(shown, format).size;
}

std::string Label::LinkAt(Vec2 point) const {
  Vec2 at = point - Origin();
  for (const TextLink& link : Layout().links)
    for (const Box& place : link.places)
      if (place.Contains(at)) return link.address;
  return {};
}

void Label::Draw(Painter& painter) {
  if (alpha <= 0) return;
  const TextStyle& look = TextStyleNamed(style);
  Vec2 origin = Origin();  // lays it out
  if (layout_.glyphs.empty()) return;
  Colour face = colour.a > 0 ? colour : look.colour;
  float perDistance = kGlyphPixels / (2 * kGlyphSpread);                       // ems to distance
  float pixel = perDistance / std::max(0.01f, painter.PixelsPerUnit() * drawnSize_);  // one of the screen's
  float scale = drawnSize_ / kGlyphPixels;
  // All shadows, then all outlines, then all faces: no letter's outline lies on its neighbour.
  auto draw = [&](float grow, Vec2 shift, const Colour* all) {
    for (const PlacedGlyph& g : layout_.glyphs) {
      float edge = 0.5f - (g.font->thicken + grow) * perDistance;
      const Colour& c = all ? *all : g.colour >= 0 ? layout_.colours[static_cast<std::size_t>(g.colour)] : face;
      Vec2 at = origin + g.pen + Vec2{g.glyph->left, g.glyph->bottom} * drawnSize_ + shift;
      painter.DrawGlyph(g.glyph->area, {scale, 0, 0, scale, at.x, at.y}, c.Faded(alpha), std::max(edge, pixel), pixel * 0.7f);
    }
  };
  if (look.shadow.a > 0 && look.shadowDrop > 0) draw(look.outlineWidth, {0, -look.shadowDrop * drawnSize_}, &look.shadow);
  if (look.outline.a > 0 && look.outlineWidth > 0) draw(look.outlineWidth, {}, &look.outline);
  draw(0, {}, nullptr);
}

}  // namespace engine
