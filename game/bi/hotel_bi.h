// What players do in this game, told to those who make it better for them.
//
//   HotelBI::SendGameEvent(Protocol::BiEventBrightvale::GAME_EVENT_SHOP_OPEN, "hud");
//
// What they get and spend is in item_change.h. What is told before the profile is open waits for it, then leaves with one a frame.
#pragma once

#include <string>

#include "game/protocol/messages.h"

namespace VantrelSDK::Network::API::Protocol {
enum BiEventBrightvale_GameEventType : int;  // game/protocol/brightvale/brightvale_bi.pb.h, in source files
}

namespace Vantrel::HotelBI {

// `payload`: one of those in BiEventBrightvale, such as a LevelInfo; another one throws.
void SendEvent(const Protocol::Message& payload);

// `isAuto`: the game did it by itself, not the player.
void SendGameEvent(Protocol::BiEventBrightvale_GameEventType type, const std::string& data1 = "", const std::string& data2 = "",
                   const std::string& data3 = "", const std::string& status = "", bool isAuto = false);

}  // namespace Vantrel::HotelBI
