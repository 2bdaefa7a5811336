// The marks on buttons that tell the player of something new behind them. They form a tree: a feature sets how much there is at a
// leaf, and a menu shows the sum of what lies in it.
//
//   RedPointCenter::Instance().Set("mailbox.system", 2);         // "mailbox" has it too
//   Reminder use=UI/Kit/RedSpot + RedPointController RedPointKey=mailbox
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/node.h"
#include "game/framework/events.h"

namespace engine {
class Label;
}

namespace Vantrel {

namespace EventEnum {
// clang-format off: one event a line
EVENT(REDPOINT, int, int);  // badge, number
// clang-format on
}  // namespace EventEnum

class RedPointCenter : public Manager<RedPointCenter> {
 public:
  static constexpr const char* Keys[] = {  // a parent stands before what lies in it; REDPOINT tells their places in this list
                                         "dailyTask",       "achievement",         "menu",
                                         "menu.dailybonus", "menu.fbfriends",      "menu.chooseWorld",
                                         "menu.set",        "menu.set.contact_us", "mailbox",
                                         "mailbox.system",  "mailbox.friend",      "endless",
                                         "halloween",       "xmasbutton",          "xmasbutton.snow",
                                         "xmasbutton.bell", "Easter2020Button",    "store",
                                         "storeNewChef",    "mapreward",           "mapfashion",
                                         "adstask",         "privilegecard"};
  static constexpr int kKeys = std::size(Keys);
  static int FindKey(std::string_view key);  // -1: there is no such mark

  void Set(std::string_view key, int value);  // of a leaf; anything else is refused, with a log line
  int Get(std::string_view key) const;
  void Clear();

 private:
  void Store(int index, int value);
  int values_[kKeys] = {};
};

// Shows its node while there is something.
class RedPointController : public Component {
  DESCRIBED(RedPointController, Component);
  FIELD(std::string, RedPointKey);
  FIELD(Ref<Node>, NumText);  // a label that says how much; or none

 public:
  void SetData(const std::string& key, const Ref<Node>& numText = nullptr);
  void OnCreate() override;
  void OnDestroy() override { listeners_.RemoveAll(); }

 private:
  void OnChange(int index, int value);
  void Refresh();
  int index_ = -1;
  EventListeners listeners_;
};

}  // namespace Vantrel
