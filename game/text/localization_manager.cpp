#include "game/text/localization_manager.h"

#include <algorithm>
#include <utility>

#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/text/font.h"
#include "engine/ui/label.h"
#include "game/config/hotel_config_manager.h"
#include "game/sdk/storage/records/common.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/text/language_model.h"
#include "game/text/locale_config_manager.h"

namespace Vantrel {

// The game's own codes, where they differ from everybody's. Who has an Italian device has always begun in English.
static std::string CodeOfDevice() {
  const auto& [language, region] = std::pair(Device().language, Device().region);
  if (language == "zh") return region == "TW" || region == "HK" || region == "MO" ? "zht" : "zh";
  for (auto [theirs, ours] : {std::pair("ja", "jp"), {"ko", "kr"}, {"it", "en"}})
    if (language == theirs) return ours;
  return language;
}

LocalizationManager& LocalizationManager::Instance() {
  static LocalizationManager instance;
  return instance;
}

void LocalizationManager::TextsChanged() {
  SetTermSource([](const std::string& term) { return Instance().GetLocalizedString(term); });
}

std::vector<std::string> LocalizationManager::SupportedLocale() const {
  if (const auto* global = Config::HotelConfigManager::Instance().HotelGlobalConfig) return global->Language;
  std::vector<std::string> all;
  for (const Language& language : LanguageModel::All()) all.push_back(language.LKey);
  return all;
}

static bool Supports(const std::string& locale) {
  std::vector<std::string> all = LocalizationManager::Instance().SupportedLocale();
  return std::find(all.begin(), all.end(), locale) != all.end();
}

void LocalizationManager::MatchLanguage() {
  StorageCommon& profile = StorageManager::Instance().GetStorage<StorageCommon>();
  if (Supports(profile.Locale())) {
    SetCurrentLocale(profile.Locale());
    return;
  }
  std::string device = CodeOfDevice();
  if (!Supports(device)) device = "en";
  if (Config::HotelConfigManager::Instance().HotelGlobalConfig) {  // a guess from before the tables would pass for a choice later
    profile.SetLocale(device);
    profile.SetOrigLocale(device);
  }
  SetCurrentLocale(device);
}

bool LocalizationManager::SetCurrentLocale(const std::string& locale) {
  if (locale == currentLocale_ || !Supports(locale)) return false;
  currentLocale_ = locale;
  SetTextLanguage(locale);
  return true;
}

std::string LocalizationManager::GetLocalizedString(std::string_view term, const std::string& locale) const {
  term = Trim(term);
  if (term.starts_with("&key")) term.remove_prefix(std::min<std::size_t>(5, term.size()));
  std::string key(term);
  return showsKeys_ || key.empty() ? key : LocaleConfigManager::Instance().GetLocalString(key, locale);
}

std::string LocalizationManager::Fill(std::string_view term, std::span<const FormatValue> values) const {
  std::string text = GetLocalizedString(term);
  if (text.empty() || text == term) return text;
  return FormatInOrder(Format(text, values), values);
}

void LocalizationManager::ForceShowKey() {
  showsKeys_ = true;
  TextsChanged();
}

}  // namespace Vantrel
