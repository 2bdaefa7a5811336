// What the device's services raise on the EventManager.
#pragma once

#include <string>

#include "game/sdk/base/sdk_events.h"

namespace Vantrel {

struct NativeVersionChanged : Subject<NativeVersionChanged> {  // another app version than the last time
  std::string OldVersion, NewVersion;                          // their codes
  NativeVersionChanged& Data(std::string oldVersion, std::string newVersion) {
    OldVersion = std::move(oldVersion);
    NewVersion = std::move(newVersion);
    return *this;
  }
};

}  // namespace Vantrel
