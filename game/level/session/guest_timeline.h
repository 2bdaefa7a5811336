// Who comes when, and what each will want: made of a level's row at its start, by chance but in the proportions that it says.
#pragma once

#include <deque>
#include <vector>

#include "game/config/rows/level_rows.h"
#include "game/level/guests/guest_states.h"

namespace Vantrel {

struct GuestTimeline {
  static std::deque<Config::HotelTimelineConfig> CreatTimelineQueue(const Config::HotelLevelConfig& level);
  static std::vector<Config::SpecialTimelineConfig> CreatSpecialTimelineList(int levelId);
  static SpecialOrderType GetSpecialOrderTypeById(int orderId);  // of the special guests made last

  static std::vector<int> GetListByWeight(const std::vector<int>& source, const std::vector<int>& weights, int count);
  static std::vector<int> GetRoomTypeList(std::vector<int> rooms, int guests, int firstWave);
};

}  // namespace Vantrel
