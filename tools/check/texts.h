// The texts of all languages, as translators write them: content/texts/locale_fr.json and loading/locale_loading_fr.json.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace content {

struct Text {
  std::string value;
  std::string place;  // "content/texts/locale_fr.json:12"
};
using Texts = std::map<std::string, std::map<std::string, Text>>;  // by language and key

// Tells what is wrong with the files themselves, such as a key that stands twice.
Texts ReadTexts(const std::filesystem::path& content, std::vector<std::string>& mistakes);

// Gaps that a translation has lost or invented, references and keys that lead nowhere, and letters that no font has.
void CheckTexts(const Texts& texts, std::vector<std::string>& mistakes);

// Names in source files and tables that lead nowhere. They stand behind `before`, as in "&key.UI_button_ok", and begin with
// `begins`. One that the code goes on with, such as Cat("&key.UI_tips_text", number), may be the beginning of a known one.
struct NamesInCode {
  std::string_view kind, before, begins;
  std::set<std::string_view> known;
};
void CheckCode(const NamesInCode& names, const std::vector<std::filesystem::path>& folders, std::vector<std::string>& mistakes);

}  // namespace content
