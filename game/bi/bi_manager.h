// The events that every game of the maker sends. Until a server takes them, the log does.
#pragma once

#include <string>
#include <vector>

#include "game/protocol/messages.h"

namespace VantrelSDK::Network::API::Protocol {
enum BiEventCommon_CommonGameEventType : int;  // game/protocol/bi.pb.h, in source files
}

namespace Vantrel::BIManager {

void SendCommonGameEvent(Protocol::BiEventCommon_CommonGameEventType type, const std::vector<std::string>& params = {});

}  // namespace Vantrel::BIManager
