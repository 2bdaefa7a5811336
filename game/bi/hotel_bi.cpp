#include "game/bi/hotel_bi.h"

#include "engine/base/log.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"
#include "game/protocol/messages.h"

namespace Vantrel::HotelBI {

void SendGameEvent(Protocol::BiEventBrightvale_GameEventType type, const std::string& data1, const std::string& data2,
                   const std::string& data3, const std::string& status, bool isAuto) {
  Protocol::BiEventBrightvale::GameEvent event;
  event.set_game_event_type(type);
  event.set_is_auto(isAuto);
  if (!data1.empty()) event.set_data1(data1);
  if (!data2.empty()) event.set_data2(data2);
  if (!data3.empty()) event.set_data3(data3);
  if (!status.empty()) event.set_status(status);
  engine::LogInfo(Protocol::LogText(event));
}

}  // namespace Vantrel::HotelBI
