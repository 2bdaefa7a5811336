#include "engine/platform/notifications.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/worker.h"

extern char** environ;

namespace engine {

// Runs a program of the system with these very words; no shell reads them.
static bool Run(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t quiet;
  posix_spawn_file_actions_init(&quiet);
  for (int stream : {1, 2}) posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", 1 /* O_WRONLY */, 0);
  pid_t child = 0;
  int status = -1;
  if (posix_spawnp(&child, arguments[0], &quiet, nullptr, arguments.data(), environ) == 0) waitpid(child, &status, 0);
  posix_spawn_file_actions_destroy(&quiet);
  return status == 0;
}

// The player's own service manager keeps the time and shows them, as it does when the game has ended.
NotificationService DesktopNotifications() {
  static Worker worker;  // clears before it schedules anew, and ends with its work done
  static constexpr char kName[] = "vantrel-notification-";
  auto schedule = [](const Notification& note) {
    worker.Do([note] {
      std::int64_t seconds = std::max<std::int64_t>(1, note.delay / 1000);
      if (!Run({"systemd-run", "--user", "--collect", Cat("--unit=", kName, note.id), Cat("--on-active=", seconds), "notify-send",
                "--app-name=Vantrel", "--", note.title, note.text}))
        LogInfo("this desktop shows no notifications later; not shown: ", note.text);
    });
  };
  auto clear = [] { worker.Do([] { Run({"systemctl", "--user", "stop", Cat(kName, "*.timer")}); }); };
  return {schedule, clear};
}

NotificationService& Notifications() {
  static NotificationService service{[](const Notification& note) {
                                       LogInfo("notification ", note.id, " in ", note.delay / 1000, " s: ", note.title, ": ",
                                               note.text);
                                     },
                                     [] { LogInfo("notifications cleared"); }};
  return service;
}

}  // namespace engine
