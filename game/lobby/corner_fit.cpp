#include "game/lobby/corner_fit.h"

#include "game/sdk/device/device_helper.h"

namespace Vantrel {

constexpr float kWay = 45, kLongScreen = 2;

void CornerFit::Add(const Ref<Node>& part, Way way) {
  if (part) parts_.push_back({part, part->position.x, kWay * static_cast<float>(way)});
}

void CornerFit::Fit() const {
  const bool isLong = DeviceHelper::GetScreenWHRate() >= kLongScreen;
  for (const Part& part : parts_) part.node->position.x = part.x + (isLong ? part.moved : 0);
}

}  // namespace Vantrel
