// Who comes when, and what each will want: made of a level's row at its start, by chance but in the proportions that it says.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "game/level/guests/guest_states.h"

namespace Vantrel {

namespace Config {
struct HotelLevelConfig;
struct HotelTimelineConfig;
struct SpecialTimelineConfig;
}  // namespace Config

struct GuestTimeline {
  static std::deque<Config::HotelTimelineConfig> CreatTimelineQueue(int levelId);
  static std::deque<Config::HotelTimelineConfig> CreatTimelineQueue(const Config::HotelLevelConfig& level);
  static std::vector<Config::SpecialTimelineConfig> CreatSpecialTimelineList(int levelId);
  static SpecialOrderType GetSpecialOrderTypeById(int orderId);
};

}  // namespace Vantrel
