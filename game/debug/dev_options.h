// Switches and single values, by category. The numbers and texts among them last as long as the run.
#pragma once

#include "game/debug/commands.h"

namespace Vantrel {

class DevOptions {
 public:
  static DevOptions& Instance();
  DebugTabs Tabs();
};

}  // namespace Vantrel
