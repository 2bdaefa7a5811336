#include "game/debug/dev_options.h"

namespace Vantrel {

DevOptions& DevOptions::Instance() {
  static DevOptions options;
  return options;
}

DebugTabs DevOptions::Tabs() { return {}; }

}  // namespace Vantrel
