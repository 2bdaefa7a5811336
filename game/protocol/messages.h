// The messages that the game and its server exchange. Their classes are made of the schemas beside this file:
// include "game/protocol/account.pb.h" for those of account.proto, in source files only, as it is heavy.
// docs/protocol.md.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace google::protobuf {
class EnumDescriptor;
class Message;
template <typename E>
const EnumDescriptor* GetEnumDescriptor();
}  // namespace google::protobuf

namespace VantrelSDK::Network::API::Protocol {
using google::protobuf::Message;

// An empty message by its name in the schemas: "SGetProfile". nullptr: there is none of that name.
std::unique_ptr<Message> NewMessage(std::string_view name);
const std::string& MessageName(const Message& message);

// The bytes that travel. Decode with the message's own ParseFromString, which says false for damaged bytes.
//
// Whoever decodes refuses a whole message for one text that isn't UTF-8, and players, files and stores give
// us such texts. So this puts U+FFFD in the place of damaged letters; SerializeAsString doesn't.
std::string Encode(const Message& message);

// For the log: numbers, flags and names of values; of texts and bytes, which may be tokens, receipts or a
// whole profile, only how long they are. "SLogin {player_id: 7, token: 36 bytes, server_status: Normal}"
std::string LogText(const Message& message);

// A value as headers, statistics and logs write it: "Google" for PLATFORM_GOOGLE, "7" when the schema has no
// name for 7.
std::string DisplayName(const google::protobuf::EnumDescriptor& type, int value);
template <class E>
std::string DisplayName(E value) {
  return DisplayName(*google::protobuf::GetEnumDescriptor<E>(), value);
}

}  // namespace VantrelSDK::Network::API::Protocol

namespace Vantrel {
namespace Protocol = ::VantrelSDK::Network::API::Protocol;  // Protocol::CLogin
}
