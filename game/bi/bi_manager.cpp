#include "game/bi/bi_manager.h"

#include "engine/base/log.h"
#include "game/protocol/bi.pb.h"
#include "game/protocol/messages.h"

namespace Vantrel::BIManager {

void SendCommonGameEvent(Protocol::BiEventCommon_CommonGameEventType type, const std::vector<std::string>& params) {
  Protocol::BiEventCommon::CommonGameEvent event;
  event.set_common_game_event_type(type);
  for (const std::string& param : params) event.add_params(param);
  engine::LogInfo(Protocol::LogText(event));
}

}  // namespace Vantrel::BIManager
