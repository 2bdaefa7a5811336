#include "engine/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>

#include <cmath>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/assets.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/graphics/painter.h"
#include "engine/text/distance.h"

namespace engine {
namespace {

constexpr int kDrawnLarger = 3;  // letters are drawn this much larger before distances are taken

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType can't be started");
    return made;
  }();
  return library;
}

class FreeTypeFont : public Font {
 public:
  explicit FreeTypeFont(std::string bytes) : bytes_(std::move(bytes)) {
    if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(bytes_.data()), static_cast<FT_Long>(bytes_.size()), 0, &face_))
      throw std::runtime_error("this is no font");
    if (!FT_IS_SCALABLE(face_) || FT_Set_Pixel_Sizes(face_, 0, static_cast<FT_UInt>(kGlyphPixels * kDrawnLarger))) {
      FT_Done_Face(face_);
      throw std::runtime_error("its letters can't be scaled");
    }
    float em = static_cast<float>(face_->units_per_EM);
    ascent = static_cast<float>(face_->ascender) / em;
    descent = -static_cast<float>(face_->descender) / em;
    shaper_ = hb_ft_font_create_referenced(face_);
    hb_ft_font_set_load_flags(shaper_, FT_LOAD_NO_HINTING);
  }
  ~FreeTypeFont() override {
    hb_font_destroy(shaper_);
    FT_Done_Face(face_);
  }
  bool Has(char32_t letter) const override { return FT_Get_Char_Index(face_, letter) != 0; }
  hb_font_t* Shaper() override { return shaper_; }

  const Glyph& GlyphAt(std::uint32_t index) override {
    auto [entry, isNew] = glyphs_.try_emplace(index);
    Glyph& glyph = entry->second;
    if (!isNew || FT_Load_Glyph(face_, index, FT_LOAD_NO_HINTING) || FT_Render_Glyph(face_->glyph, FT_RENDER_MODE_NORMAL)) return glyph;
    const FT_Bitmap& drawn = face_->glyph->bitmap;
    if (!drawn.width || !drawn.rows) return glyph;
    DistanceImage image = Distances(drawn.buffer, static_cast<int>(drawn.width), static_cast<int>(drawn.rows), drawn.pitch, kDrawnLarger,
                                    static_cast<int>(kGlyphSpread));
    glyph.area = AddGlyph(image.width, image.height, image.distances.data());
    float larger = kDrawnLarger, height = static_cast<float>(image.height);
    glyph.left = (static_cast<float>(face_->glyph->bitmap_left) / larger - kGlyphSpread) / kGlyphPixels;
    glyph.bottom = (static_cast<float>(face_->glyph->bitmap_top) / larger + kGlyphSpread - height) / kGlyphPixels;
    return glyph;
  }

 private:
  std::string bytes_;
  FT_Face face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  std::unordered_map<std::uint32_t, Glyph> glyphs_;  // places in it never move
};

struct FontEntry {
  DESCRIBED(FontEntry);
  FIELD(std::string, file);
  FIELD(float, thicken);
};
using FontEntries = OrderedMap<std::string, FontEntry>;
using Languages = OrderedMap<std::string, std::string>;
struct FontTable {
  DESCRIBED(FontTable);
  FIELD(FontEntries, fonts);
  FIELD(Languages, languages);
};

struct Fonts {
  FontTable table;
  std::vector<std::unique_ptr<Font>> loaded;  // as in the table; empty until a letter asks for it
  std::vector<bool> tried;
  std::unordered_map<char32_t, Font*> byLetter;
  std::string language = "en";
  std::uint32_t changes = 1;
  bool read = false;

  void Read() {
    read = true;
    Bytes text = LoadAsset("fonts/fonts.json");
    JsonResult result = text ? FromJson(table, *text) : JsonResult{"it is missing", {}};
    if (!result) LogError("fonts/fonts.json: ", result.error);
    loaded.resize(table.fonts.size());
    tried.resize(table.fonts.size());
  }
  Font* Load(std::size_t i) {
    if (tried[i]) return loaded[i].get();
    tried[i] = true;
    const FontEntry& entry = (table.fonts.begin() + static_cast<std::ptrdiff_t>(i))->second;
    try {
      Bytes bytes = LoadAsset(entry.file);
      if (!bytes) throw std::runtime_error("it is missing");
      loaded[i] = MakeFont(*bytes);
      loaded[i]->thicken = entry.thicken;
    } catch (const std::exception& e) {
      LogError("the font ", entry.file, ": ", e.what());
    }
    return loaded[i].get();
  }
  Font* Find(char32_t letter) {
    if (!read) Read();
    const std::string* first = table.languages.Find(language);
    std::size_t i = 0, preferred = table.fonts.size();
    for (auto& [name, entry] : table.fonts) {
      if (first && name == *first) preferred = i;
      ++i;
    }
    Font* any = nullptr;
    if (preferred < table.fonts.size()) any = Load(preferred);
    if (any && any->Has(letter)) return any;
    for (i = 0; i < table.fonts.size(); ++i)
      if (Font* font = Load(i)) {
        if (font->Has(letter)) return font;
        if (!any) any = font;
      }
    return any;
  }
};
Fonts& All() {
  static Fonts fonts;
  return fonts;
}

}  // namespace

std::unique_ptr<Font> MakeFont(std::string bytes) { return std::make_unique<FreeTypeFont>(std::move(bytes)); }

void SetTextLanguage(std::string_view code) {
  if (All().language == code) return;
  All().language = code;
  All().byLetter.clear();
  ++All().changes;
}
std::string_view TextLanguage() { return All().language; }
std::uint32_t TextLanguageChanges() { return All().changes; }

Font* FontFor(char32_t letter) {
  auto [entry, isNew] = All().byLetter.try_emplace(letter);
  if (isNew) entry->second = All().Find(letter);
  return entry->second;
}

void ForgetFonts() {
  std::uint32_t changes = All().changes + 1;
  All() = Fonts();
  All().changes = changes;
}

}  // namespace engine
