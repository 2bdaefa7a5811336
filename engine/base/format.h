// Texts with gaps, as tables and translations write them:
//
//   Format("{0:N0} of {1:D2}", 12345, 7)    12,345 of 07
//   FormatInOrder("%s of %s", 3, 5)         3 of 5
//
// A gap is {index}, {index,width} or {index:form}; {{ and }} stand for braces. A negative width fills on the right. Forms of
// numbers: D2 (at least two digits), N1 (groups and one decimal), F2 (two decimals), C2 (money), or a picture such as 0.##
// or 0000. Halves are rounded away from zero, as people do. Numbers look the same whatever the device's language.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {

class FormatValue {
 public:
  FormatValue(std::string_view text) : text_(text) {}
  FormatValue(const std::string& text) : text_(text) {}
  FormatValue(const char* text) : text_(text ? text : "") {}
  FormatValue(char letter) : text_(1, letter) {}
  FormatValue(bool value) : text_(value ? "True" : "False") {}
  FormatValue(std::integral auto value) : text_(std::to_string(value)), kind_(Whole) {}
  FormatValue(float value) { SetReal(value); }
  FormatValue(double value) { SetReal(value); }

  const std::string& text() const { return text_; }  // of a number: its shortest exact decimal text
  // Appends the number in a form; a text stands as it is. False: there is no such form.
  bool Write(std::string& out, std::string_view form) const;

 private:
  template <class T>
  void SetReal(T value);
  std::string text_;
  enum { Text, Whole, Real } kind_ = Text;
};

// Appends the filled text and tells what is wrong with the format, "" when nothing. A wrong gap stays as it is written.
std::string FormatTo(std::string& out, std::string_view format, std::span<const FormatValue> values);
// For formats from outside, where a warning in the log is enough.
std::string Format(std::string_view format, std::span<const FormatValue> values);
template <std::convertible_to<FormatValue>... T>
std::string Format(std::string_view format, const T&... values) {
  return Format(format, std::span<const FormatValue>(std::array<FormatValue, sizeof...(T)>{FormatValue(values)...}));
}

// Fills each %s with the next value. What is left over stays: "%s and %s" of one value is "a and %s".
std::string FormatInOrder(std::string_view format, std::span<const FormatValue> values);
template <std::convertible_to<FormatValue>... T>
std::string FormatInOrder(std::string_view format, const T&... values) {
  return FormatInOrder(format, std::span<const FormatValue>(std::array<FormatValue, sizeof...(T)>{FormatValue(values)...}));
}

}  // namespace engine
