// The player's session: which level, map and world it stands in, and whom all features ask for the windows of the hotel.
#pragma once

#include <vector>

#include "game/framework/manager.h"

namespace Vantrel {

class ITickable {
 public:
  virtual void Tick(float deltaTime) = 0;  // seconds of game time

 protected:
  ~ITickable() = default;
};

class ClientMgr : public Manager<ClientMgr> {
 public:
  int CurLevelId = 11001;
  int CurMapId() const { return CurLevelId / 1000; }
  int CurWorldId() const { return CurLevelId / 10000; }
  int CurLevel() const;  // the number that players see: the last level of a finished map counts on with each pass

  // Progress, as the profile keeps it.
  int MaxLevel() const;
  void SetMaxLevel(int levelId);
  int MaxWorldID() const;  // of the highest open map; 0 when there is none
  int WorldIdMax() const;
  void SetWorldIdMax(int worldId);
  int MaxRoundId() const;
  void SetMaxRoundId(int roundId);
  int LastFightLevelId() const;
  void SetLastFightLevelId(int levelId);
  bool IsPlayANewGameResetDecoFlag() const;
  void SetIsPlayANewGameResetDecoFlag(bool flag);

  // The windows of the hotel, while they exist.
  Ref<class MainUIController> MainUIController;
  Ref<class HotelGameUIController> HotelGameUIController;
  Ref<class HotelMapBaseController> MapBaseController;

  bool IsInTheGame = false;     // a level is being played
  bool IsBuyingChance = false;  // its sound stays off when the player comes back from the store
  bool IsABTestEnablLevelDifficulty = false;
  bool IsDynamicDifficultyEnabled() const;  // the server may have said so, as with the next
  bool IsLevelOrderAccelerate() const;      // idle guests order sooner

  void Init();  // each time the configuration was loaded
  void ReadStorage();
  void BeforeEnterHotel();  // on the way through the loading screen

  // Ticked each frame, in this order. One that removes itself makes the next one miss that frame.
  void AddTick(ITickable* tickable) { LstUpdate.push_back(tickable); }
  void RemoveTick(ITickable* tickable);

  void OnFrame(float deltaTime) override;

 private:
  void OnBuyNodeSuccess(int room, int node);
  std::vector<ITickable*> LstUpdate;
};

}  // namespace Vantrel
