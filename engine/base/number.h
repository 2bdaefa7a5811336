// Numbers that come as text: from tables, settings, servers and the command line.
#pragma once

#include <charconv>
#include <type_traits>

#include "engine/base/text.h"

namespace engine {

// False, and the value stays as it is, when the text is anything but a number that fits. White space around it doesn't matter.
template <class T>
bool ReadNumber(std::string_view text, T& value, int base = 10) {
  text = Trim(text);
  T number{};
  std::from_chars_result read{};
  if constexpr (std::is_integral_v<T>) read = std::from_chars(text.data(), text.data() + text.size(), number, base);
  else read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return false;
  value = number;
  return true;
}

}  // namespace engine
