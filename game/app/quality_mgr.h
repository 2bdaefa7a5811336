// Finds out whether the device is a weak one. Then pictures have a quarter of their pixels, the screen has fewer, and there are 30
// frames a second.
#pragma once

#include "engine/platform/device.h"
#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class QualityMgr : public Component {
 public:
  static inline bool IsSDTexture = false;  // it is a weak one
  static void MatchQuality(const DeviceFacts& device);

  void OnCreate() override { MatchQuality(Device()); }
};

}  // namespace Vantrel
