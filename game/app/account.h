// Logging in. There is no server to ask yet, so every attempt fails, as it does without a network.
#pragma once

#include <functional>

#include "engine/base/main_loop.h"

namespace Vantrel::AccountManager {

inline void Login(std::function<void(bool success)> callback) {
  engine::OnMainLoop([=] { callback(false); });
}

}  // namespace Vantrel::AccountManager
