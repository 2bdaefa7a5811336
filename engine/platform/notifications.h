// Reminders for a player who is away. The system shows each at its time, also when the game has ended.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

struct Notification {
  int id;  // a later one with the same id takes its place
  std::int64_t delay;  // milliseconds
  std::string title, text;
};

struct NotificationService {
  std::function<void(const Notification&)> schedule;
  std::function<void()> clear;  // all that haven't been shown
};
// Only writes to the log, until the game runs in a window on a desktop that can do it.
NotificationService& Notifications();
NotificationService DesktopNotifications();

}  // namespace engine
