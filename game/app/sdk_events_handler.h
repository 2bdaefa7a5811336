// What the game does when the services have something to tell the player.
#pragma once

#include "engine/scene/component.h"
#include "game/sdk/base/service_events.h"
#include "game/sdk/storage/profile_events.h"

namespace Vantrel {
using namespace engine;

class SDKEventsHandler : public Component {
 public:
  void OnCreate() override;
  void OnDestroy() override;
  void OnFrame(float) override;

 private:
  void OnProfileConflict(const ProfileConflictEvent& event);
  void OnProfileReplaced(const ProfileReplacedEvent& event);
  void OnLoginOnOtherDevice(const AccountLoginOtherDeviceEvent&);
  ServerProfile toAsk_;  // the player which one to keep, once the hotel is open
};

}  // namespace Vantrel
