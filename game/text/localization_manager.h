// Every text of the game in the player's language.
//
//   Localised("&key.UI_button_ok"), Localised("&key.UI_level_level", 7)
//
// Labels that have a term show its text by themselves and follow a change of the language.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/format.h"

namespace Vantrel {
using namespace engine;

class LocalizationManager {
 public:
  static LocalizationManager& Instance();

  std::vector<std::string> SupportedLocale() const;  // all that have a name, until the game's tables say which are offered
  // To the player's choice, else to the device. The profile keeps it once the tables are read: call it again after them.
  void MatchLanguage();
  bool SetCurrentLocale(const std::string& locale);  // false: not offered, or the present one
  const std::string& GetCurrentLocale() const { return currentLocale_; }

  // A term is a key, mostly written "&key.UI_button_ok". What a language lacks is English, and a key without any text stays.
  std::string GetLocalizedString(std::string_view term) const { return GetLocalizedString(term, currentLocale_); }
  std::string GetLocalizedString(std::string_view term, const std::string& locale) const;
  // Fills {0}, {1} ... and then each %s.
  template <class... T>
  std::string GetLocalizedStringWithFormats(std::string_view term, const T&... values) const {
    return Fill(term, std::array<FormatValue, sizeof...(T)>{FormatValue(values)...});
  }

  void ForceShowKey();  // from now on keys instead of texts, for whoever writes them
  void TextsChanged();  // labels ask for theirs anew

 private:
  LocalizationManager() { TextsChanged(); }
  std::string Fill(std::string_view term, std::span<const FormatValue> values) const;
  std::string currentLocale_ = "en";
  bool showsKeys_ = false;
};

// The term's text in the player's language, with these values in it.
template <class... T>
std::string Localised(std::string_view term, const T&... values) {
  if constexpr (sizeof...(T) == 0) return LocalizationManager::Instance().GetLocalizedString(term);
  else return LocalizationManager::Instance().GetLocalizedStringWithFormats(term, values...);
}

}  // namespace Vantrel
