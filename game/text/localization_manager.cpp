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
  return {"en", "fr", "de", "pt", "jp", "kr", "zh", "zht", "es", "it", "id", "ru", "tr", "th", "nl"};
}

static bool Supports(const std::string& locale) {
  std::vector<std::string> all = LocalizationManager::Instance().SupportedLocale();
  return std::find(all.begin(), all.end(), locale) != all.end();
}

void LocalizationManager::MatchLanguage() {
  StorageCommon& profile = StorageManager::Instance().GetStorage<StorageCommon>();
  if (!Supports(profile.Locale())) {
    std::string device = CodeOfDevice();
    if (!Supports(device)) device = "en";
    profile.SetLocale(device);
    profile.SetOrigLocale(device);
  }
  SetCurrentLocale(profile.Locale());
}

bool LocalizationManager::SetCurrentLocale(const std::string& locale) {
  if (locale == current_locale || !Supports(locale)) return false;
  current_locale = locale;
  SetTextLanguage(locale);
  return true;
}

std::string LocalizationManager::GetLocalizedString(std::string_view term, const std::string& locale) const {
  term = Trim(term);
  if (term.starts_with("&key")) term.remove_prefix(std::min<std::size_t>(5, term.size()));
  std::string key(term);
  return isForceShowKey || key.empty() ? key : LocaleConfigManager::Instance().GetLocalString(key, locale);
}

std::string LocalizationManager::Fill(std::string_view term, std::span<const FormatValue> values) const {
  std::string text = GetLocalizedString(term);
  if (text.empty() || text == term) return text;
  return FormatInOrder(Format(text, values), values);
}

void LocalizationManager::ForceShowKey() {
  isForceShowKey = true;
  TextsChanged();
}

}  // namespace Vantrel
