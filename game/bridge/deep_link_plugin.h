// Links that have opened the game: whoever knows what one asks hears DeepLinkEvent, or reads it later in the preferences.
#pragma once

#include <memory>

#include "game/plugins/measuring_services.h"

namespace Vantrel {

class DeepLinkPlugin {
 public:
  static constexpr char kLastLink[] = "DeepLinkRawQueryString";  // until whoever follows it deletes it
  void Init();

 private:
  static void OnLinkActivated(const AppLink& link);
  std::unique_ptr<AppLinks> links_;
};

}  // namespace Vantrel
