// Guides of the rooms: rows of the table "guide". Somewhere in the game a place triggers one, and others register what it points at:
//
//   GuideSubSystem::Instance->RegisterTarget(GuideTargetType::RoomChest, chest);
//   GuideSubSystem::Instance->Trigger(GuideTrigger::RoomLevelUp, "3");
//
// It shows as soon as all that it points at is there. There are no rows yet.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/node.h"
#include "game/config/rows/home_rows.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

// Numbers that the table holds.
enum class GuideTrigger {
  StoryEnd = 1,
  GuideEnd,  // with the name of the guide; this one happens by itself
  RoomLevelUp,
  DaylyTask,
  SpinUnlock,
  BackRoomWithCookingLv,
  OnRewardFlyEnd,
  OnGetTheLastKeyToFinishWorld
};
enum class GuideTargetType {
  Bubble = 1,
  MainPlay,
  RoomItemSelectConfirm,
  RoomExpBar,
  RoomChest,
  MapButton,
  CurrentRoomInMap,
  ShopButton,
  ShopSpin,
  SpinSpin,
  SelectUI_1,
  SelectUI_2,
  SelectUI_3,
  PendingBubble,
  DailyTask,
  FragmentButton,
  MapNextChapterBtn,
  MapLastChapterBtn
};

class GuideSubSystem : public GlobalSystem<GuideSubSystem> {
 public:
  // False: no guide that isn't finished waits for this. Rows with no parameter of their own only answer to none.
  bool Trigger(GuideTrigger position, const std::string& param = "");
  bool DebugTrigger(int guideId);
  void FinishCurrent();  // it never comes back, and the next may follow
  void CancelCurrent();
  bool isFinished(const std::string& guideId) const;
  static inline bool areAllFinished = false;  // for developers, who want to see the rooms without them

  void RegisterTarget(GuideTargetType type, const Ref<Node>& target, const std::string& param = "");
  Ref<Node> GetTarget(const Config::TableGuide& guide, std::size_t index) const;  // empty while nobody has registered it

 private:
  const std::vector<Config::TableGuide>& Rows();
  bool Begin(const Config::TableGuide& row);
  void SetFinished(const Config::TableGuide& row);
  static Routine<> ShowWhenThere(int run);

  std::optional<std::vector<Config::TableGuide>> rows_;
  std::optional<Config::TableGuide> current_;
  int run_ = 0;  // counts the guides that have begun
  std::set<std::string> finished_;  // in this run of the game; the profile has those that are saved
  std::map<std::pair<int, std::string>, Weak<Node>> targets_;
};

}  // namespace Vantrel
