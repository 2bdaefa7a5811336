// What a level asks of features above it: live events, guides, ads and the store. Each sets its own part when it starts; until
// then the answer is that there is nothing.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/picture.h"
#include "engine/scene/node.h"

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
  std::function<void()> guideTick = [] {};
  std::function<void()> guideReset = [] {};

  // ---- ads: a rewarded video at a place such as "LevelResult"
  std::function<bool(const std::string& place)> mayShowVideo = [](const std::string&) { return false; };
  std::function<void(const std::string& place, std::function<void(bool success)>)> showVideo =
      [](const std::string&, const std::function<void(bool)>& answer) { answer(false); };
};
LevelNeighbours& TheLevelNeighbours();

}  // namespace Vantrel
