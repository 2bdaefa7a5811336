// The tabs of the options window: switches, single values and small tests of services. Their values aren't saved.
//
// Many options do nothing, because they belong to features that the game doesn't have.
#pragma once

#include "game/debug/commands.h"

namespace Vantrel {

class DevOptions {
 public:
  static DevOptions& Instance();
  DebugTabs Tabs();                          // the first tab repeats the options that were used before
  static void Pin(const std::string& name);  // adds the option to the first tab, until the command UnPin

 private:
  DebugTabCfg Bag();
  static DebugTabCfg Ads();
  DebugTabCfg Services();
  static DebugTabCfg State();
  static DebugTabCfg Switches();
  static DebugTabCfg Storage();
  DebugTabCfg Windows();
  DebugTabCfg Others();
  static DebugTabCfg Common();
  static DebugTabCfg System();

  int roomId_ = 0;          // the command EnterRoom enters this room
  std::string windowPath_;  // the command BuyShopId closes this window, despite its name
  // The options window shows and changes these values, but nothing else uses them.
  int keyCount_ = 0, guideId_ = 0, storyId_ = 0, levelId_ = 0, starCount_ = 0;
  std::string boostId_;
  bool isFBFriendVersion_ = true, showsDebugInfo_ = false;
};

}  // namespace Vantrel
