// The inspector over the running game: whatever lives in it can be found by its class and looked into. docs/inspector.md
#pragma once

namespace Vantrel {

class InGameMemInspector {
 public:
  static bool On();
  static void SetOn(bool on);  // a new one begins with everything closed
};

}  // namespace Vantrel
