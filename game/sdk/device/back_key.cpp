#include "game/sdk/device/back_key.h"

#include <algorithm>

#include "engine/base/input.h"

namespace Vantrel {

void BackKey::OnFrame(float) {
  const std::vector<Key>& keys = TheInput().keys;
  if (std::find(keys.begin(), keys.end(), Key::Back) != keys.end()) callbacks_();
}

}  // namespace Vantrel
