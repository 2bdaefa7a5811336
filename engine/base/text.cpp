#include "engine/base/text.h"

#include <algorithm>
#include <charconv>
#include <vector>

namespace engine {

void TextPiece::SetSigned(std::int64_t value) {
  text_ = {buffer_, static_cast<std::size_t>(std::to_chars(buffer_, std::end(buffer_), value).ptr - buffer_)};
}
void TextPiece::SetUnsigned(std::uint64_t value) {
  text_ = {buffer_, static_cast<std::size_t>(std::to_chars(buffer_, std::end(buffer_), value).ptr - buffer_)};
}
void TextPiece::SetReal(float value) {
  text_ = {buffer_, static_cast<std::size_t>(std::to_chars(buffer_, std::end(buffer_), value).ptr - buffer_)};
}
void TextPiece::SetReal(double value) {
  text_ = {buffer_, static_cast<std::size_t>(std::to_chars(buffer_, std::end(buffer_), value).ptr - buffer_)};
}

std::string Cat(std::initializer_list<std::string_view> pieces) {
  std::size_t size = 0;
  for (std::string_view piece : pieces) size += piece.size();
  std::string out;
  out.reserve(size);
  for (std::string_view piece : pieces) out += piece;
  return out;
}

std::string Lower(std::string_view text) {
  std::string out(text);
  for (char& c : out)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return out;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view kWhite = " \t\r\n";
  std::size_t from = text.find_first_not_of(kWhite);
  if (from == text.npos) return {};
  return text.substr(from, text.find_last_not_of(kWhite) - from + 1);
}

static std::size_t EditDistance(std::string_view a, std::string_view b) {
  std::vector<std::size_t> row(b.size() + 1);
  for (std::size_t j = 0; j <= b.size(); ++j) row[j] = j;
  for (std::size_t i = 1; i <= a.size(); ++i) {
    std::size_t diagonal = row[0];
    row[0] = i;
    for (std::size_t j = 1; j <= b.size(); ++j) {
      std::size_t changed = diagonal + (a[i - 1] != b[j - 1]);
      diagonal = row[j];
      row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
    }
  }
  return row.back();
}

std::string_view Closest(std::string_view name, std::span<const std::string_view> candidates) {
  std::string wanted = Lower(name);
  std::string_view best;
  std::size_t least = std::max<std::size_t>(2, name.size() / 3) + 1;
  for (std::string_view candidate : candidates) {
    std::size_t distance = EditDistance(wanted, Lower(candidate));
    if (distance < least) {
      least = distance;
      best = candidate;
    }
  }
  return best;
}

}  // namespace engine
