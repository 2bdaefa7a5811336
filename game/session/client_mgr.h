// The player's session: where the player stands, what runs at present, and who hears of each frame.
//
// Windows aren't kept here: UIManager::Instance().Find<HotelGameUIController>().
#pragma once

#include <utility>

#include "game/framework/manager.h"
#include "game/session/progress.h"
#include "game/session/ticks.h"

namespace Vantrel {

class ClientMgr : public Manager<ClientMgr>, public PlayerProgress {
 public:
  // ---- where the player stands
  int CurLevelId = 11001;
  int CurMapId() const { return CurLevelId / 1000; }
  int CurWorldId() const { return CurLevelId / 10000; }
  int CurLevel() const;  // the number that players see: the last level of a finished map counts on with each pass

  // ---- what runs
  bool IsInTheGame = false;     // a level is being played
  bool IsBuyingChance = false;  // its sound stays off when the player comes back from the store
  bool IsABTestEnablLevelDifficulty = false;
  bool IsDynamicDifficultyEnabled() const;  // the server may have said so, as with the next
  bool IsLevelOrderAccelerate() const;      // idle guests order sooner
  bool IsLastLevelSuccess() { return std::exchange(isLastLevelSuccess_, false); }  // told once
  void SetIsLastLevelSuccess(bool success) { isLastLevelSuccess_ = success; }
  Ref<class FadeController> Fade;  // over the whole screen; the start brings it

  void Init();              // each time the configuration was loaded
  void ReadStorage();
  void BeforeEnterHotel();  // on the way through the loading screen

  // ---- ticks: in the order of adding, as game/session/ticks.h tells
  void AddTick(ITickable* tickable) { ticks_.Add(*tickable); }
  void RemoveTick(ITickable* tickable) { ticks_.Remove(*tickable); }

  void OnFrame(float deltaTime) override { ticks_.Tick(deltaTime); }

 private:
  void OnBuyNodeSuccess(int room, int node);
  TickList ticks_;
  bool isLastLevelSuccess_ = false;
};

extern template class Manager<ClientMgr>;

}  // namespace Vantrel
