#include "engine/text/text_layout.h"

#include <hb.h>

#include <algorithm>
#include <cmath>

#include "engine/text/font.h"

namespace engine {
namespace {

bool In(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }
// Han, kana and their punctuation: a line may break between any two.
bool IsIdeographic(char32_t c) {
  return (c >= 0x2E80 && c < 0xA000 && !(c >= 0x3130 && c < 0x3190)) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFF00 && c < 0xFFF0) || c >= 0x20000;
}
bool MayNotBegin(char32_t c) {  // a line
  return In(c,
            U"、。，．・：；？！ー）」』】〕〉》］｝’”ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々ゝゞヽヾ…"
            U"‥％°»,.!?:;)]}%");
}
bool MayNotEnd(char32_t c) { return In(c, U"（「『【〔〈《［｛‘“«([{$￥¥"); }
bool IsLetterOfWord(char32_t c) { return (c | 32) - 'a' < 26u || c >= 0xC0; }

// `before` stands before `c`, and a line may end between `c` and `next`.
bool MayBreak(char32_t before, char32_t c, char32_t next) {
  if (next == ' ') return false;
  if (c == 0x200B) return true;
  if (MayNotBegin(next)) return false;  // also after a blank: French has one before its "!"
  if (c == ' ') return true;
  if (c == '-' || c == 0x2013) return IsLetterOfWord(before);  // not in "-5"
  return (IsIdeographic(c) || IsIdeographic(next)) && !MayNotEnd(c);
}
bool IsEmoji(char32_t c) { return (c >= 0x2600 && c < 0x27C0) || (c >= 0x1F000 && c < 0x20000); }
bool IsBlank(char32_t c) { return c == ' ' || c == 0x200B || c == '\n'; }

}  // namespace

class TextLayouter {
 public:
  // What it needs on the way is kept for the next text: a list that scrolls lays out new ones all the time.
  void Run(std::string_view text, const TextFormat& format, TextLayout& out) {
    text_ = text;
    format_ = format;
    out.Clear();
    out_ = std::move(out);
    letters_.clear();
    sources_.clear();
    open_.assign(1, {"", TextLayout::kPlain, -1});
    clusters_.clear();
    shaped_.clear();
    lineHeight_ = middle_ = 0;
    if (Font* usual = FontFor(U"x", 0).font) middle_ = usual->middle, lineHeight_ = usual->lineHeight;
    ReadTags();
    for (std::size_t at = 0; at < letters_.size();) at = letters_[at] == '\n' ? EndParagraph(at) : Shape(at);
    out_.em = format_.size;
    out_.lineHeight = lineHeight_ * format_.size * format_.lineSpacing;
    BreakLines();
    std::size_t from = 0;
    for (std::size_t end : lineEnds_) {
      AddLine(from, end);
      from = end;
    }
    out = std::move(out_);
  }

 private:
  struct Tag {
    std::string_view end;
    int colour, link;  // of what it holds
  };
  struct Source {  // where a letter comes from
    std::size_t byte;
    int colour, link;
  };
  struct Cluster {  // letters that belong together, shaped
    std::size_t letter;
    float advance;
    std::size_t firstGlyph, endGlyph;
  };

  // Each paragraph ends with a line feed, the last one too.
  void ReadTags() {
    std::size_t plain = 0;  // bytes without tags
    letters_.reserve(text_.size() + 1);
    sources_.reserve(text_.size() + 1);
    auto add = [&](char32_t letter) {
      letters_.push_back(letter);
      sources_.push_back({plain, open_.back().colour, open_.back().link});
    };
    for (std::size_t at = 0; at < text_.size();) {
      if (format_.tags && text_[at] == '<' && ReadTag(at)) continue;
      std::size_t before = at;
      char32_t letter = NextLetter(text_, at);
      if (letter == '\t') letter = ' ';
      if (letter >= ' ' || letter == '\n') add(letter);
      plain += at - before;
    }
    add('\n');
  }

  bool ReadTag(std::size_t& at) {
    std::string_view rest = text_.substr(at + 1);
    // What stands between the tag's beginning and its end; `longest` keeps a text full of cut-off tags from
    // taking for ever.
    auto value = [&](std::string_view begin, std::size_t longest) {
      std::size_t end = rest.substr(0, longest).find('>');
      if (end == rest.npos) return std::string_view();
      at += end + 2;
      std::string_view found = rest.substr(begin.size(), end - begin.size());
      bool quoted = found.size() > 1 && found.front() == '"' && found.back() == '"';
      return quoted ? found.substr(1, found.size() - 2) : found;
    };
    Tag tag = open_.back();
    std::size_t start = at;
    if (constexpr std::string_view kColour = "color="; rest.starts_with(kColour)) {
      Colour colour;
      if (!ReadText(value(kColour, 20), colour)) return at = start, false;
      tag = {"/color>", static_cast<int>(out_.colours.size()), tag.link};
      out_.colours.push_back(colour);
    } else if (constexpr std::string_view kLink = "a href="; rest.starts_with(kLink)) {
      std::string_view address = value(kLink, 2000);
      if (address.empty()) return at = start, false;
      tag = {"/a>", TextLayout::kLink, static_cast<int>(out_.links.size())};
      out_.links.push_back({std::string(address), {}});
    } else if (!tag.end.empty() && rest.starts_with(tag.end)) {
      open_.pop_back();
      at += 1 + tag.end.size();
      return true;
    } else {
      return false;
    }
    open_.push_back(tag);
    return true;
  }

  std::size_t EndParagraph(std::size_t at) {
    clusters_.push_back({at, 0, shaped_.size(), shaped_.size()});
    return at + 1;
  }

  // Shapes the letters that one font draws; returns where the next begin.
  std::size_t Shape(std::size_t from) {
    auto [font, end] = FontFor(letters_, from);
    if (!font) return end;
    end = std::min(end, letters_.find('\n', from));
    if (shaped_.empty()) middle_ = font->middle;
    lineHeight_ = std::max(lineHeight_, font->lineHeight);

    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(letters_.data()), static_cast<int>(letters_.size()),
                        static_cast<unsigned>(from), static_cast<int>(end - from));
    hb_buffer_set_language(buffer, hb_language_from_string(TextLanguage().data(), static_cast<int>(TextLanguage().size())));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(font->Shaper(), buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    float unit = format_.size / kShaperEm, spacing = format_.letterSpacing * format_.size;
    for (unsigned i = 0; i < count; ++i) {
      std::size_t letter = infos[i].cluster;
      const bool isLeftOut = !infos[i].codepoint && IsEmoji(letters_[letter]);  // as no font has it: better than a box
      if (!i || clusters_.back().letter != letter)
        clusters_.push_back({letter, isLeftOut || letters_[letter] == 0x200B ? 0 : spacing, shaped_.size(), shaped_.size()});
      if (isLeftOut) continue;
      Cluster& cluster = clusters_.back();
      Vec2 pen = {cluster.advance - spacing + static_cast<float>(places[i].x_offset) * unit,
                  static_cast<float>(places[i].y_offset) * unit};
      cluster.advance += static_cast<float>(places[i].x_advance) * unit;
      if (IsBlank(letters_[letter])) continue;
      shaped_.push_back({font, infos[i].codepoint, sources_[letter].colour, pen});
      cluster.endGlyph = shaped_.size();
    }
    return end;
  }

  void BreakLines() {
    float width = format_.width;
    int cost = BreakAt(width);
    out_.cutsWord = cost >= kCutWord;
    if (format_.align != TextAlign::Centre || lineEnds_.size() < 2 || width == std::numeric_limits<float>::infinity()) return;
    // As narrow as it stays as high: centred lines of like length look better than a last one of a single word.
    float tooNarrow = width / 2;
    for (int i = 0; i < 7; ++i) {
      float middle = (tooNarrow + width) / 2;
      (BreakAt(middle) == cost ? width : tooNarrow) = middle;
    }
    BreakAt(width);
  }

  // Returns the number of lines; a word that is cut counts as many.
  static constexpr int kCutWord = 1000;
  int BreakAt(float width) {
    lineEnds_.clear();
    int cost = 0;
    for (std::size_t from = 0; from < clusters_.size(); from = lineEnds_.back()) {
      float x = 0;
      std::size_t c = from, breakAt = from;
      for (;; ++c) {
        char32_t first = letters_[clusters_[c].letter];
        if (first == '\n') {
          breakAt = c + 1;
          break;
        }
        x += clusters_[c].advance;
        if (x > width + 0.01f && !IsBlank(first) && c > from) break;
        std::size_t next = clusters_[c + 1].letter;
        if (MayBreak(next > 1 ? letters_[next - 2] : 0, letters_[next - 1], letters_[next])) breakAt = c + 1;
      }
      bool cutsWord = breakAt == from;
      cost += cutsWord ? kCutWord : 1;
      lineEnds_.push_back(cutsWord ? c : breakAt);
    }
    return cost;
  }

  void AddLine(std::size_t from, std::size_t end) {
    // Blanks at the end of a wrapped line hang over; a line that is being typed keeps them.
    bool hang = format_.width < std::numeric_limits<float>::infinity();
    float width = 0, reached = 0;
    for (std::size_t c = from; c < end; ++c) {
      reached += clusters_[c].advance;
      if (!hang || !IsBlank(letters_[clusters_[c].letter])) width = reached;
    }
    if (width > 0) width -= format_.letterSpacing * format_.size;
    float x = format_.align == TextAlign::Left ? 0 : format_.align == TextAlign::Centre ? -width / 2 : -width;
    float top = -out_.size.y, baseline = top - out_.lineHeight / 2 - middle_ * format_.size;

    int link = -1;
    float linkStart = 0;
    auto endLink = [&] {
      if (link >= 0 && x > linkStart)
        out_.links[static_cast<std::size_t>(link)].places.push_back({{linkStart, top - out_.lineHeight}, {x, top}});
    };
    for (std::size_t c = from; c < end; ++c) {
      const Cluster& cluster = clusters_[c];
      const Source& source = sources_[cluster.letter];
      if (source.link != link) {
        endLink();
        link = source.link;
        linkStart = x;
      }
      out_.stops_.push_back({source.byte, out_.lines, {x, baseline}});
      for (std::size_t g = cluster.firstGlyph; g < cluster.endGlyph; ++g) {
        out_.glyphs.push_back(shaped_[g]);
        out_.glyphs.back().pen += {x, baseline};
      }
      x += cluster.advance;
    }
    endLink();
    out_.size = {std::max(out_.size.x, width), out_.size.y + out_.lineHeight};
    ++out_.lines;
  }

  std::string_view text_;
  TextFormat format_;
  TextLayout out_;
  std::u32string letters_;
  std::vector<Source> sources_;  // of each letter
  std::vector<Tag> open_;
  std::vector<Cluster> clusters_;
  std::vector<PlacedGlyph> shaped_;
  std::vector<std::size_t> lineEnds_;  // clusters
  float lineHeight_ = 0, middle_ = 0;  // ems
};

void LayOutText(std::string_view text, const TextFormat& format, TextLayout& layout) {
  static TextLayouter layouter;
  layouter.Run(text, format, layout);
}
TextLayout LayOutText(std::string_view text, const TextFormat& format) {
  TextLayout layout;
  LayOutText(text, format, layout);
  return layout;
}

void TextLayout::Clear() {
  glyphs.clear();
  colours.clear();
  links.clear();
  stops_.clear();
  size = {};
  em = lineHeight = 0;
  lines = 0;
  cutsWord = false;
}

Vec2 TextLayout::PositionOf(std::size_t byte) const {
  auto stop = std::lower_bound(stops_.begin(), stops_.end(), byte, [](const Stop& s, std::size_t b) { return s.byte < b; });
  return stop == stops_.end() ? stops_.empty() ? Vec2() : stops_.back().place : stop->place;
}

std::size_t TextLayout::ByteAt(Vec2 position) const {
  int line = static_cast<int>(std::clamp(-position.y / std::max(lineHeight, 0.001f), 0.0f, static_cast<float>(lines - 1)));
  std::size_t best = 0;
  float nearest = std::numeric_limits<float>::infinity();
  for (const Stop& stop : stops_)
    if (float away = std::abs(stop.place.x - position.x); stop.line == line && away < nearest) nearest = away, best = stop.byte;
  return best;
}

}  // namespace engine
