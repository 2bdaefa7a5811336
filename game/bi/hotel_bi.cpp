#include "game/bi/hotel_bi.h"

#include "engine/base/log.h"
#include "game/protocol/brightvale/brightvale_bi.pb.h"

namespace Vantrel::HotelBI {

void SendGameEvent(Protocol::BiEventBrightvale_GameEventType type, const std::string& data1, const std::string& data2,
                   const std::string& data3, const std::string& status, bool isAuto) {
  std::string line = Protocol::DisplayName(type);
  for (const std::string* text : {&data1, &data2, &data3, &status})
    if (!text->empty()) line += " " + *text;
  engine::LogInfo(line, isAuto ? ", by itself" : "");
}

}  // namespace Vantrel::HotelBI
