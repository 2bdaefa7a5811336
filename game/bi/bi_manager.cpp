#include "game/bi/bi_manager.h"

#include "engine/base/log.h"
#include "game/protocol/bi.pb.h"

namespace Vantrel::BIManager {

void SendCommonGameEvent(Protocol::BiEventCommon_CommonGameEventType type, const std::vector<std::string>& params) {
  std::string line = Protocol::DisplayName(type);
  for (const std::string& param : params) line += " " + param;
  engine::LogInfo(line);
}

}  // namespace Vantrel::BIManager
