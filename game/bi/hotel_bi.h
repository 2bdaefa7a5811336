// What players do, told to those who make the game better for them. Until a server takes the events, the log does.
#pragma once

#include <string>

#include "game/protocol/messages.h"

namespace VantrelSDK::Network::API::Protocol {
class BiEventBrightvale_LevelInfo;
enum BiEventBrightvale_GameEventType : int;  // game/protocol/brightvale/brightvale_bi.pb.h, in source files
}  // namespace VantrelSDK::Network::API::Protocol

namespace Vantrel::HotelBI {

// `isAuto`: the game did it by itself, not the player.
void SendGameEvent(Protocol::BiEventBrightvale_GameEventType type, const std::string& data1 = "", const std::string& data2 = "",
                   const std::string& data3 = "", const std::string& status = "", bool isAuto = false);

void SendLevelInfo(const Protocol::BiEventBrightvale_LevelInfo& level);  // how a level went, at its end

}  // namespace Vantrel::HotelBI
