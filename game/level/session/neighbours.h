// What a level asks of features above it: live events, guides, ads and the store. Each sets its own part when it starts; until
// then the answer is that there is nothing.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/picture.h"
#include "engine/scene/node.h"
#include "game/config/user_groups/user_group_model.h"

namespace Vantrel {
using namespace engine;

// Progress in a live event that leaving the level would lose.
struct LevelLoss {
  std::string event;            // warned of once in each confirmation
  std::function<bool()> isDue;
  std::function<void(std::function<void()> quit, std::function<void()> stay)> warn;
};

enum class LevelWidgetPlace { Objective, Result };

struct LevelNeighbours {
  // ---- live events
  std::function<int(int levelId)> goldOrders = [](int) { return 0; };
  std::function<int(int levelId)> easterEggs = [](int) { return 0; };
  std::function<int(Picture& food)> levelRushOrders = [](Picture&) { return 0; };  // of the task that runs
  std::vector<LevelLoss> losses;  // in the order in which they are warned of
  // Puts its progress into the slot, or answers false and leaves the slot to the next.
  std::vector<std::function<bool(const Ref<Node>& slot, int levelId, LevelWidgetPlace place)>> widgets;

  // ---- guides
  std::function<bool()> isGuideRunning = [] { return false; };
  std::function<bool(int levelId)> hasDoneGuide = [](int) { return true; };
  std::function<bool(int areaId)> isAreaBlocked = [](int) { return false; };
  std::function<bool(int group)> isGuideGroupDone = [](int) { return false; };
  std::function<void(int levelId)> objectiveShown = [](int) {};  // the window before a level has opened
  std::function<void()> showHelp = [] {};
  std::function<void()> guideTick = [] {};
  std::function<void()> guideReset = [] {};

  std::function<void()> openShop = [] {};

  // ---- the main screen, and a room that is being furnished
  std::function<void(bool shown)> showMainScreen = [](bool) {};
  std::function<void(std::function<void()> then)> leaveRoom = [](const std::function<void()>& then) { then(); };
  std::function<void(const std::string& code, std::function<void()> received)> tellInvited = [](auto&&...) {};

  // ---- ads
  std::function<bool(RewardedVideoPositionEnum place)> mayShowVideo = [](RewardedVideoPositionEnum) { return false; };
  std::function<void(RewardedVideoPositionEnum place, std::function<void(bool success)>)> showVideo =
      [](RewardedVideoPositionEnum, const std::function<void(bool)>& answer) { answer(false); };
};
LevelNeighbours& TheLevelNeighbours();

// Each widget that has something to show takes the next of the window's places "EventGroup/Point1", "Point2" ...
void ShowLevelWidgets(const Ref<Node>& window, int levelId, LevelWidgetPlace place);

}  // namespace Vantrel
