// The tabs of the debug window, and copies of the whole profile.
//
// tabs_hotel.cpp   out of a level
// tabs_level.cpp   in a level; offers, guides, user groups
// tabs_events.cpp  live events
// snapshots.cpp    copies of the profile, which survive its end
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "game/debug/commands.h"
#include "game/framework/events.h"
#include "game/framework/manager.h"

namespace Vantrel {

namespace EventEnum {
EVENT(DebugModelRefreshUI, int);  // the tab whose commands are others now
}

class DebugModel : public Manager<DebugModel> {
 public:
  bool CloseDebug = false;  // nothing of the tools is on the screen
  bool CloseFPS = true;     // no statistics
  bool LogPiggyBank = false;  // tells the log each second whether there is one

  static DebugTabs GetCfg();

  // ---- a tab each
  using Commands = std::vector<DebugCfg>;
  static Commands GetHotelCfgs();

  // ---- copies of the profile: snapshots.cpp
  static void ResetStorage(const std::string& name = "");

  // ---- by name, as of the command line: "SetDiamonds 500; StartLevel 12". One after the other, each as soon as the hotel is open.
  void Do(std::string_view commands);
  bool IsDone() const { return toDo_.empty(); }
  void InitImmediately() override;
  void OnFrame(float) override;

 private:
  std::deque<std::string> toDo_;
};

}  // namespace Vantrel
