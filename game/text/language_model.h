// The languages that players can choose, and the one they chose.
#pragma once

#include <string>
#include <vector>

#include "game/framework/manager.h"

namespace Vantrel {

struct Language {
  std::string LKey;    // "jp"
  std::string DisStr;  // its name in itself
  bool IsEnabled;      // the game has texts in it
};

class LanguageModel : public Manager<LanguageModel> {
 public:
  static const std::vector<Language>& All();  // with a name, whether the game has texts in them or not
  std::vector<Language> GetCfg() const;
  std::string GetLocale() const;       // "en" until another is stored
  std::string GetOrigLocale() const;  // of the device, when the game was first started
  void SetLocale(const std::string& language);
};

}  // namespace Vantrel
