// Lines of authored text files: words between blanks, "quoted ones" with blanks in them, and # before a comment.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Word {
  std::string text;
  std::size_t equals = std::string::npos;  // of key=value; never one inside quotes
  std::string key() const { return text.substr(0, equals); }
  std::string value() const { return text.substr(equals + 1); }
};
// False: a quoted text has no end.
bool SplitWords(std::string_view line, std::vector<Word>& words);

// "there is no colour pnik, did you mean pink", or what there is when nothing is near and the list is short.
std::string NoSuch(std::string_view kind, std::string_view name, std::span<const std::string_view> known);

}  // namespace engine
