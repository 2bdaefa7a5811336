#include "game/guide/serve_guides.h"

#include <algorithm>

#include "game/guide/help_window.h"
#include "game/guide/level_guide.h"
#include "game/guide/world_guide.h"
#include "game/level/session/neighbours.h"
#include "game/lobby/neighbours.h"
#include "game/session/client_mgr.h"
#include "game/ui/windows/check_chain.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_map_model.h"
#include "game/world/world_check_model.h"

namespace Vantrel {

using Step = HotelWorldGuideStepEnum;

// ---- due when the main screen opens

static bool MayGuide(Step step, int val) {
  return HotelGameGuideManager::Instance().OpenGuide && HotelWorldGuideManager::Instance().CanDoGuide(step, val);
}
template <std::size_t N>
static void Raise(const Step (&steps)[N], int val) {
  for (Step step : steps) HotelWorldGuideManager::Instance().CheckGuide(step, val);
}

DUE_POPUP(CheckMapFinishGuide, [] {
  if (!std::exchange(HotelMapModel::Instance().MarkPassAllNomalLevel, false)) return false;
  const int map = ClientMgr::Instance().CurMapId();
  for (Step step : {Step::PassMap1, Step::PassMap2, Step::PassMap3, Step::PassMap4, Step::PassMap5, Step::PassMap6, Step::PassMap7})
    if (MayGuide(step, map)) return HotelWorldGuideManager::Instance().CheckGuide(step, map), true;
  return false;
});

DUE_POPUP(CheckOtherWorldGuide, [] {
  static constexpr Step kSteps[] = {Step::Upgrade1,       Step::Upgrade2,      Step::Shop1,         Step::BindAccount,
                                    Step::ChallengeLevel, Step::OfflineReward, Step::FirstIntoMap2, Step::FirstIntoMap3,
                                    Step::FirstIntoMap4,  Step::FirstEnterGame, Step::FirstIntoMap5, Step::FirstIntoMap6,
                                    Step::FirstIntoMap7};
  const int level = ClientMgr::Instance().CurLevelId;
  if (std::none_of(std::begin(kSteps), std::end(kSteps), [=](Step step) { return MayGuide(step, level); })) return false;
  Raise(kSteps, level);
  return true;
});

// ---- the windows

static void ObjectiveShown(int levelId) {
  static constexpr Step kSteps[] = {Step::DropFoodCondition, Step::MissGuestCondition, Step::MissOrderCondition, Step::UseBooster602, Step::UseBooster603};
  HotelWorldGuideManager::Instance().CheckContinue();
  Raise(kSteps, levelId);
}

static void ChestOpened() {
  static constexpr Step kSteps[] = {Step::Booster601, Step::Booster602, Step::Booster603, Step::Booster604, Step::Booster605};
  Raise(kSteps, ClientMgr::Instance().CurLevelId);
}

void ServeGuides() {
  HotelGameGuideManager& inLevel = HotelGameGuideManager::Instance();
  HotelWorldGuideManager& guides = HotelWorldGuideManager::Instance();

  LevelNeighbours& level = TheLevelNeighbours();
  level.isGuideRunning = [&] { return inLevel.IsRunning(); };
  level.hasDoneGuide = [&](int levelId) { return !inLevel.OpenGuide || inLevel.HasDoneGuide(levelId); };
  level.isAreaBlocked = [&](int areaId) { return inLevel.IsAreaIdInBlackList(areaId); };
  level.isGuideGroupDone = [&](int group) { return inLevel.GetGameGuideState(group); };
  level.guideTick = [&] { inLevel.Tick(); };
  level.guideReset = [&] { inLevel.Reset(); };
  level.objectiveShown = ObjectiveShown;
  level.showHelp = [] { UIManager::Instance().Open<HotelGameHelpUIController>(); };

  LobbyNeighbours& lobby = TheLobbyNeighbours();
  lobby.continueGuides = [&] { guides.CheckContinue(); };
  lobby.chestOpened = ChestOpened;
  lobby.mayGuideFirstUpgrade = [] { return MayGuide(Step::Upgrade2, ClientMgr::Instance().CurLevelId); };
  WorldCheckModel::isGuideRunning = [&] { return guides.IsRunning(); };
  WorldCheckModel::restarted = lobby.continueGuides;

  static const bool keepsBackKey = (CheckChain::Keepers().push_back([] {
    return HotelWorldGuideManager::Instance().IsRunning() || HotelGameGuideManager::Instance().IsRunning();
  }), true);
  static_cast<void>(keepsBackKey);
}

void EndGuides() {
  HotelGameGuideManager::Instance().Reset();
  HotelWorldGuideManager::Instance().Dispose();
}

}  // namespace Vantrel
