#include "tools/content/thai.h"

#include <unicode/ubrk.h>
#include <unicode/utext.h>

#include <memory>
#include <stdexcept>

namespace content {

// Thai letters take three bytes in UTF-8, E0 B8 .. or E0 B9 ..
static bool IsThai(std::string_view text, std::size_t at) {
  return at + 2 < text.size() && text[at] == '\xE0' && (text[at + 1] == '\xB8' || text[at + 1] == '\xB9');
}

std::string MarkThaiWords(std::string_view text) {
  if (text.find("\xE0\xB8") == text.npos) return std::string(text);
  UErrorCode error = U_ZERO_ERROR;
  std::unique_ptr<UText, UText* (*)(UText*)> letters(
      utext_openUTF8(nullptr, text.data(), static_cast<std::int64_t>(text.size()), &error), utext_close);
  std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)> breaks(ubrk_open(UBRK_LINE, "th", nullptr, 0, &error), ubrk_close);
  if (U_SUCCESS(error)) ubrk_setUText(breaks.get(), letters.get(), &error);
  if (U_FAILURE(error)) throw std::runtime_error("Thai words can't be told apart: ICU has no dictionary");
  std::string marked;
  std::size_t from = 0;
  for (int end = ubrk_next(breaks.get()); end != UBRK_DONE; end = ubrk_next(breaks.get())) {
    std::size_t at = static_cast<std::size_t>(end);
    marked += text.substr(from, at - from);
    if (at >= 3 && IsThai(text, at - 3) && IsThai(text, at)) marked += "\u200B";
    from = at;
  }
  return marked;
}

}  // namespace content
