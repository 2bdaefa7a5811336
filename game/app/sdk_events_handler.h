// What the game does when the services have something to tell the player.
#pragma once

#include "engine/scene/component.h"
#include "game/sdk/storage/profile_events.h"

namespace Vantrel {
using namespace engine;

class SDKEventsHandler : public Component {
 public:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void OnProfileConflict(const ProfileConflictEvent& event);
  void OnProfileReplaced(const ProfileReplacedEvent& event);
};

}  // namespace Vantrel
