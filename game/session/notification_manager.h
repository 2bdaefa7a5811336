// Reminders for a player who is away: the fixed ones of the table "pushnotification", full energy, finished upgrades.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "game/framework/subsystem.h"

namespace Vantrel {

namespace NotificationManager {
void PushLocalNotifications();  // in place of all that there are
void ClearNotifications();

// Milliseconds from now; set by the models that know.
extern std::function<std::int64_t()> untilEnergyIsFull;
extern std::function<std::vector<std::int64_t>()> untilUpgradesAreDone;
}  // namespace NotificationManager

class NotificationSubsystem : public GlobalSystem<NotificationSubsystem> {
 public:
  bool IsNotificationOn() const;  // the player's own switch
  void SetNotification(bool on);
};

}  // namespace Vantrel
