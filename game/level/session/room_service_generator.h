// Hands a level's room-service orders to its guests in waves, so that work comes in peaks and pauses.
//
// A wave waits until enough guests can take an order, up to its time limit; then it is cut down to those there are. The next one is
// due some time later, or when all orders of this one are done.
#pragma once

#include <deque>
#include <vector>

#include "game/framework/events.h"
#include "game/framework/manager.h"
#include "game/level/guests/guest.h"

namespace Vantrel {

class RoomServiceGenerator : public Manager<RoomServiceGenerator> {
 public:
  static bool EnableOrderGenerator();  // else guests order by their own clocks
  bool IsGenerating = false, IsPause = false;
  void SetAllRoomServices(std::vector<int> itemIds);
  void StartGenerate(int levelId);
  void StopGenerate();
  int GetRemainRoomServicesCount() const { return static_cast<int>(services_.size()); }

  void InitImmediately() override;
  void OnFrame(float seconds) override;

 private:
  struct Wave {
    int count;
    float condition;  // seconds until the next may begin; 0: when all of this were served
    float timeLimit;
  };
  void Reset();
  void OnGuestEnterRoom();
  void OnFinished(const GeneratorRoomServiceInfo& order);
  void Search(float seconds);
  void Begin(int orders);
  Routine<> Dispatch();
  bool NextWave();
  int TakeService();
  std::vector<Ref<Guest>> WhoCanOrder() const;

  std::vector<int> services_, recent_;
  std::deque<Wave> waves_;
  Wave wave_{};  // that waits to be given out
  bool searching_ = false, started_ = false, dispatching_ = false;
  float searched_ = 0;
  int lastId_ = 0, open_ = 0;  // the wave given out last, and its orders that aren't done
  float untilNext_ = -1;  // seconds; -1: it waits for orders instead
  RoutineHandle dispatch_;
  Ref<Tween> first_;
  EventListeners events_;
};

}  // namespace Vantrel
