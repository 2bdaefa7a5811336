#include "game/text/random_tip.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/text/localization_manager.h"

namespace Vantrel {

constexpr int kTips = 12;  // UI_tips_text1 to UI_tips_text12

std::string GameTextUtils::GetRandomTip() {
  const std::string key = Cat("UI_tips_text", TheRandom().Int(1, kTips + 1));
  const std::string tip = LocalizationManager::Instance().GetLocalizedString(key);
  return tip == key ? "" : tip;  // a missing text returns its key
}

}  // namespace Vantrel
