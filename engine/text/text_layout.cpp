#include "engine/text/text_layout.h"

#include <hb.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/text/font.h"

namespace engine {
namespace {

bool In(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }
// Han, kana and their punctuation: a line may break between any two.
bool IsIdeographic(char32_t c) { return (c >= 0x2E80 && c <= 0x9FFF && !(c >= 0x3130 && c <= 0x318F)) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) || c >= 0x20000; }
bool MayNotBegin(char32_t c) {  // a line
  return In(c, U"、。，．・：；？！ー）」』】〕〉》］｝’”ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々ゝゞヽヾ…‥%％°,.!?:;)]}");
}
bool MayNotEnd(char32_t c) { return In(c, U"（「『【〔〈《［｛‘“([{$￥¥"); }
bool MayBreakAfter(char32_t c, char32_t next) {
  if (c == ' ' || c == 0x200B || c == '-' || c == 0x2013) return next != ' ';
  return (IsIdeographic(c) || IsIdeographic(next)) && next != ' ' && !MayNotEnd(c) && !MayNotBegin(next);
}

}  // namespace

class TextLayouter {
 public:
  TextLayouter(std::string_view text, const TextFormat& format) : text_(text), format_(format) {}

  TextLayout Run() {
    ReadTags();
    for (std::size_t from = 0; from <= letters_.size();) {
      std::size_t end = from;
      while (end < letters_.size() && letters_[end] != '\n') ++end;
      Paragraph(from, end);
      from = end + 1;
    }
    Align();
    return std::move(out_);
  }

 private:
  struct Cluster {  // letters that belong together, shaped
    std::size_t letter;
    float advance = 0;
    std::size_t firstGlyph = 0, endGlyph = 0;
  };
  struct Line {
    std::size_t firstGlyph, firstStop;
    float width;
  };

  void ReadTags() {
    int colour = -1, link = -1;
    std::size_t plain = 0;  // bytes without tags
    for (std::size_t at = 0; at < text_.size();) {
      if (format_.tags && text_[at] == '<' && ReadTag(at, colour, link)) continue;
      std::size_t before = at;
      letters_.push_back(NextLetter(text_, at));
      bytes_.push_back(plain);
      colours_.push_back(colour);
      links_.push_back(link);
      plain += at - before;
    }
    bytes_.push_back(plain);
  }

  bool ReadTag(std::size_t& at, int& colour, int& link) {
    std::size_t end = text_.find('>', at);
    if (end == text_.npos) return false;
    std::string_view tag = text_.substr(at + 1, end - at - 1);
    if (tag == "/color") {
      colour = -1;
    } else if (tag == "/a") {
      link = -1;
    } else if (tag.starts_with("color=")) {
      Colour value;
      if (!ReadText(tag.substr(6), value)) return false;
      colour = static_cast<int>(out_.colours.size());
      out_.colours.push_back(value);
    } else if (tag.starts_with("a href=")) {
      link = static_cast<int>(out_.links.size());
      std::string_view address = tag.substr(7);
      if (address.size() > 1 && address.front() == '"' && address.back() == '"') address = address.substr(1, address.size() - 2);
      out_.links.push_back({std::string(address), {}});
    } else {
      return false;
    }
    at = end + 1;
    return true;
  }

  // Shapes the letters and cuts them into lines.
  void Paragraph(std::size_t from, std::size_t end) {
    clusters_.clear();
    shaped_.clear();
    Font* usual = FontFor('x');
    if (!usual) return;
    float ascent = usual->ascent, descent = usual->descent;
    for (std::size_t at = from; at < end;) {
      Font* font = FontFor(letters_[at]);
      std::size_t runEnd = at + 1;  // blanks go with the letters before them, so that a run isn't cut at each
      while (runEnd < end && (letters_[runEnd] == ' ' || letters_[runEnd] == 0x200B || FontFor(letters_[runEnd]) == font)) ++runEnd;
      Shape(font, at, runEnd);
      ascent = std::max(ascent, font->ascent);
      descent = std::max(descent, font->descent);
      at = runEnd;
    }
    lineHeight_ = (ascent + descent) * format_.size * format_.lineSpacing;
    baseline_ = ascent * format_.size;
    out_.lineHeight_ = lineHeight_;

    std::size_t line = 0;  // first cluster of the line
    do {
      float width = 0;
      std::size_t c = line, breakAt = 0;
      for (; c < clusters_.size(); ++c) {
        bool blank = letters_[clusters_[c].letter] == ' ';
        if (!blank && width + clusters_[c].advance > format_.width + 0.01f && c > line) break;
        width += clusters_[c].advance;
        std::size_t next = c + 1 < clusters_.size() ? clusters_[c + 1].letter : end;
        if (next < end && MayBreakAfter(letters_[next - 1], letters_[next])) breakAt = c + 1;
      }
      std::size_t lineEnd = c == clusters_.size() || !breakAt ? c : breakAt;
      AddLine(line, lineEnd, end);
      line = lineEnd;
    } while (line < clusters_.size());
  }

  void Shape(Font* font, std::size_t from, std::size_t end) {
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(letters_.data()), static_cast<int>(letters_.size()),
                        static_cast<unsigned>(from), static_cast<int>(end - from));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(font->Shaper(), buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    // The shaper counts in 1/64 pixels of the size at which letters are drawn.
    int drawnSize = 0;
    hb_font_get_scale(font->Shaper(), &drawnSize, nullptr);
    float unit = format_.size / static_cast<float>(drawnSize);
    for (unsigned i = 0; i < count; ++i) {
      std::size_t letter = infos[i].cluster;
      if (clusters_.empty() || clusters_.back().letter != letter) clusters_.push_back({letter, 0, shaped_.size(), shaped_.size()});
      Cluster& cluster = clusters_.back();
      bool shows = letters_[letter] != 0x200B;
      if (shows) {
        shaped_.push_back({&font->GlyphAt(infos[i].codepoint), font,
                           {cluster.advance + static_cast<float>(places[i].x_offset) * unit, static_cast<float>(places[i].y_offset) * unit},
                           colours_[letter]});
        cluster.advance += static_cast<float>(places[i].x_advance) * unit;
      }
      cluster.endGlyph = shaped_.size();
    }
  }

  void AddLine(std::size_t from, std::size_t end, std::size_t paragraphEnd) {
    lines_.push_back({out_.glyphs.size(), out_.stops_.size(), 0});
    float x = 0, foot = top_ - baseline_;
    int link = -1;
    float linkStart = 0;
    auto closeLink = [&] {
      if (link >= 0 && x > linkStart) out_.links[static_cast<std::size_t>(link)].places.push_back({{linkStart, top_ - lineHeight_}, {x, top_}});
    };
    for (std::size_t c = from; c < end; ++c) {
      const Cluster& cluster = clusters_[c];
      if (links_[cluster.letter] != link) {
        closeLink();
        link = links_[cluster.letter];
        linkStart = x;
      }
      out_.stops_.push_back({bytes_[cluster.letter], {x, foot}});
      for (std::size_t g = cluster.firstGlyph; g < cluster.endGlyph; ++g) {
        PlacedGlyph glyph = shaped_[g];
        glyph.pen = glyph.pen + Vec2{x, foot};
        if (glyph.glyph->area.width) out_.glyphs.push_back(glyph);
      }
      x += cluster.advance;
      if (letters_[cluster.letter] != ' ') lines_.back().width = x;  // blanks at the end of a line hang over
    }
    closeLink();
    if (end == clusters_.size()) {
      out_.stops_.push_back({bytes_[paragraphEnd], {x, foot}});
      if (format_.width == std::numeric_limits<float>::infinity()) lines_.back().width = x;
    }
    out_.size.x = std::max(out_.size.x, lines_.back().width);
    top_ -= lineHeight_;
    out_.size.y = -top_;
    ++out_.lines;
  }

  void Align() {
    if (format_.align == TextAlign::Left) return;
    float share = format_.align == TextAlign::Centre ? 0.5f : 1;
    for (std::size_t l = 0; l < lines_.size(); ++l) {
      float by = (out_.size.x - lines_[l].width) * share;
      bool last = l + 1 == lines_.size();
      for (std::size_t g = lines_[l].firstGlyph; g < (last ? out_.glyphs.size() : lines_[l + 1].firstGlyph); ++g) out_.glyphs[g].pen.x += by;
      for (std::size_t s = lines_[l].firstStop; s < (last ? out_.stops_.size() : lines_[l + 1].firstStop); ++s) out_.stops_[s].place.x += by;
      float top = -static_cast<float>(l) * lineHeight_;
      for (TextLink& link : out_.links)
        for (Box& place : link.places)
          if (std::abs(place.max.y - top) < lineHeight_ / 2) place.min.x += by, place.max.x += by;
    }
  }

  std::string_view text_;
  const TextFormat& format_;
  TextLayout out_;
  std::u32string letters_;
  std::vector<std::size_t> bytes_;
  std::vector<int> colours_, links_;
  std::vector<Cluster> clusters_;
  std::vector<PlacedGlyph> shaped_;
  std::vector<Line> lines_;
  float top_ = 0, lineHeight_ = 0, baseline_ = 0;
};

TextLayout LayOutText(std::string_view text, const TextFormat& format) { return TextLayouter(text, format).Run(); }

Vec2 TextLayout::PositionOf(std::size_t byte) const {
  for (const Stop& stop : stops_)
    if (stop.byte >= byte) return stop.place;
  return stops_.empty() ? Vec2() : stops_.back().place;
}

std::size_t TextLayout::ByteAt(Vec2 position) const {
  std::size_t best = 0;
  float nearest = std::numeric_limits<float>::infinity();
  for (const Stop& stop : stops_) {
    bool sameLine = position.y >= stop.place.y - lineHeight_ * 0.25f && position.y < stop.place.y + lineHeight_ * 0.75f;
    float away = std::abs(stop.place.x - position.x) + (sameLine ? 0 : std::abs(stop.place.y - position.y) * 1000);
    if (away < nearest) nearest = away, best = stop.byte;
  }
  return best;
}

}  // namespace engine
