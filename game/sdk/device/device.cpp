#include "game/sdk/device/device.h"

#include <algorithm>

#include "engine/base/input.h"

namespace Vantrel {

void Device::OnFrame(float) {
  const std::vector<Key>& keys = TheInput().keys;
  if (std::find(keys.begin(), keys.end(), Key::Back) != keys.end()) BackButtonCallbacks();
}

}  // namespace Vantrel
