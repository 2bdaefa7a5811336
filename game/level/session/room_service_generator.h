// Hands the level's room-service orders to guests in waves, so that work comes in peaks and pauses.
#pragma once

#include <vector>

#include "game/framework/manager.h"

namespace Vantrel {

class RoomServiceGenerator : public Manager<RoomServiceGenerator> {
 public:
  static bool EnableOrderGenerator();
  bool IsGenerating = false, IsPause = false;
  void SetAllRoomServices(std::vector<int> itemIds);
  void StartGenerate(int levelId);
  void StopGenerate();
  int GetRemainRoomServicesCount() const;
  void InitImmediately() override;
  void OnFrame(float seconds) override;
};

}  // namespace Vantrel
