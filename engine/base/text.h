// Putting texts together: Cat("guest ", id, " waits for ", seconds, " s").
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

namespace engine {

class TextPiece {
 public:
  TextPiece(std::string_view text) : text_(text) {}
  TextPiece(const std::string& text) : text_(text) {}
  TextPiece(const char* text) : text_(text ? text : "none") {}
  TextPiece(char c);
  TextPiece(bool value) : text_(value ? "true" : "false") {}
  TextPiece(std::signed_integral auto value) { SetSigned(value); }
  TextPiece(std::unsigned_integral auto value) { SetUnsigned(value); }
  TextPiece(std::floating_point auto value) { SetReal(value); }
  TextPiece(const TextPiece&) = delete;
  std::string_view text() const { return text_; }

 private:
  void SetSigned(std::int64_t value);
  void SetUnsigned(std::uint64_t value);
  void SetReal(float value);  // shortest text that reads back to the same number
  void SetReal(double value);
  std::string_view text_;
  char buffer_[32];
};

std::string Cat(std::initializer_list<std::string_view> pieces);
template <class... T>
std::string Cat(const T&... pieces) {
  return Cat({TextPiece(pieces).text()...});
}

// The candidate most like a misspelt name, or "" when none is near: "did you mean ...?"
std::string_view Closest(std::string_view name, std::span<const std::string_view> candidates);
std::size_t EditDistance(std::string_view a, std::string_view b);  // letters to change, add and drop until they are the same

int LineAt(std::string_view text, std::size_t at);  // of a place in a file, counted from 1

std::string_view Trim(std::string_view text);  // without white space at either end
std::string Lower(std::string_view text);      // ASCII only

// UTF-8; a damaged sequence gives U+FFFD and goes on with the next byte.
char32_t NextLetter(std::string_view text, std::size_t& at);
void AppendLetter(std::string& text, char32_t letter);
std::string ValidUtf8(std::string_view text);  // what comes from outside, with U+FFFD for each damaged byte

}  // namespace engine
