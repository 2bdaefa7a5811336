#include "game/text/language_model.h"

#include <algorithm>

#include "game/sdk/storage/records/common.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/text/localization_manager.h"

namespace Vantrel {

static StorageCommon& Profile() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

const std::vector<Language>& LanguageModel::All() {
  static const std::vector<Language> all = {
      {"en", "English"},   {"fr", "Français"}, {"de", "Deutsch"},    {"pt", "Português"},        {"es", "Español"},
      {"ru", "Русский"},   {"it", "Italiano"}, {"nl", "Nederlands"}, {"id", "Bahasa Indonesia"}, {"vi", "Tiếng Việt"},
      {"tr", "Türkçe"},    {"th", "ภาษาไทย"},  {"jp", "日本語"},     {"kr", "한국어"},           {"zh", "简体中文"},
      {"zht", "繁體中文"}, {"hi", "हिन्दी"}};
  return all;
}

std::vector<Language> LanguageModel::GetCfg() const {
  std::vector<Language> languages = All();
  std::vector<std::string> supported = LocalizationManager::Instance().SupportedLocale();
  for (Language& language : languages)
    language.IsEnabled = std::find(supported.begin(), supported.end(), language.LKey) != supported.end();
  return languages;
}

std::string LanguageModel::GetLocale() const {
  if (Profile().Locale().empty()) {  // only before LocalizationManager::MatchLanguage has stored the language
    Profile().SetLocale("en");
    Profile().SetOrigLocale("en");
  }
  return Profile().Locale();
}

std::string LanguageModel::GetOrigLocale() const {
  if (Profile().OrigLocale().empty()) Profile().SetOrigLocale("en");
  return Profile().OrigLocale();
}

void LanguageModel::SetLocale(const std::string& language) { Profile().SetLocale(language); }

}  // namespace Vantrel
