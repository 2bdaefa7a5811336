// What each hotel earns while the player is away: ready after a time, collected on the world map, begun anew.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/ordered_map.h"
#include "game/config/rows/world_rows.h"
#include "game/framework/events.h"
#include "game/framework/manager.h"
#include "game/sdk/storage/records/hotel_map.h"

namespace Vantrel {

class HotelMapTimeReward {  // of one hotel
 public:
  HotelMapTimeReward(const Config::HotelWorldMapConfig& map, std::shared_ptr<StorageHotelMap> record);
  bool IsLock() const { return isLock_; }  // its level isn't reached yet
  bool IsTimeOn() const { return timeRemaining_ == 0; }  // it can be collected, unless it is locked
  std::int64_t TimeRemaining() const { return timeRemaining_; }  // seconds
  std::string TimeRemainingFormat() const;  // "04:00:00"
  std::int64_t BeginTime() const { return record_->BeginTime(); }
  int RewardID() const { return map_->idleItem; }
  int RewardCount() const { return map_->idleItemNum; }
  int NeedTime() const { return map_->idleDuration; }
  int MapID() const { return map_->MapId; }
  int WorldID() const { return map_->WorldId; }

  void GetReward();  // pays it, whether or not it is ready
  void CheckLock();  // opens it when its level is reached; the first one is ready at once
  void Tick();

 private:
  void Begin();
  void Unlock();
  const Config::HotelWorldMapConfig* map_;
  std::shared_ptr<StorageHotelMap> record_;
  bool isLock_;
  std::int64_t timeRemaining_ = 0;
};

class MapTimeRewards : public Manager<MapTimeRewards> {
 public:
  // World 0: the highest. nullptr: it has none. Not to be kept: with another profile all are made anew.
  HotelMapTimeReward* GetMapTimeRewardByMapID(int mapId, int worldId);
  void CheckMapRed() const;  // the mark on the button of the world map: something in this world is ready
  void Dispose() { worlds_.Clear(); }

  void InitImmediately() override;
  void OnFrame(float deltaTime) override;

 private:
  using World = OrderedMap<int, std::unique_ptr<HotelMapTimeReward>>;  // by map
  void OnLevelPass(int);
  std::shared_ptr<const void> profileReplaced_;
  World MakeWorld(int worldId) const;
  OrderedMap<int, World> worlds_;  // those that somebody has asked for
};

}  // namespace Vantrel
