// What players and the support write to each other. The server keeps it.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace VantrelSDK::Network::API::Protocol {
class UserComplainMessage;  // game/protocol/user_complain.pb.h, in source files
}

namespace Vantrel {
namespace Protocol = ::VantrelSDK::Network::API::Protocol;

namespace ContactUsModel {

using Thread = std::vector<Protocol::UserComplainMessage>;
void GetMessageList(std::function<void(const Thread& messages)> result, std::function<void()> error);

// With what helps to answer it: the device, how far the player is, what was paid.
void SenMyMessage(const std::string& email, const std::string& message,
                  std::function<void(const Protocol::UserComplainMessage& sent)> result, std::function<void()> error);

std::string GetSubscribeEmailAddress();  // what is known of the player's; "" when nothing is

}  // namespace ContactUsModel
}  // namespace Vantrel
