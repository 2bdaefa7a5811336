#include "game/bi/hotel_bi.h"

#include <algorithm>

#include "engine/base/log.h"
#include "game/bi/item_change.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"

namespace Vantrel::HotelBI {

void SendGameEvent(Protocol::BiEventBrightvale_GameEventType type, const std::string& data1, const std::string& data2,
                   const std::string& data3, const std::string& status, bool isAuto) {
  std::string line = Protocol::DisplayName(type);
  for (const std::string* text : {&data1, &data2, &data3, &status})
    if (!text->empty()) line += " " + *text;
  engine::LogInfo(line, isAuto ? ", by itself" : "");
}

static_assert(static_cast<int>(ItemChangeReason::EasterdayRewards) == Protocol::BiEventBrightvale::GAME_EVENT_EASTERDAY_REWARDS);

void SendItemChangeEvent(const std::string& item, std::int64_t amount, std::int64_t current, const Reason& reason) {
  if (!reason) return;
  std::string line = "ITEM_" + item;
  std::transform(line.begin(), line.end(), line.begin(),
                 [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; });
  line += engine::Cat(" ", amount, ", now ", current, ", ",
                      Protocol::DisplayName(static_cast<Protocol::BiEventBrightvale::ItemChangeReason>(reason.reason)));
  if (reason.boostId) line += engine::Cat(" ", reason.boostId);
  for (const std::string* text : {&reason.data1, &reason.data2, &reason.data3})
    if (!text->empty()) line += " " + *text;
  engine::LogInfo(line);
}

void SendLevelInfo(const Protocol::BiEventBrightvale_LevelInfo& level) { engine::LogInfo("level ", level.ShortDebugString()); }

}  // namespace Vantrel::HotelBI
