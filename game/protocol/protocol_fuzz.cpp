// Bytes from a server, or from a copy on the device, as each message that the game reads.
#include <google/protobuf/message.h>

#include "engine/base/log.h"
#include "game/protocol/messages.h"

using namespace Vantrel;

static constexpr const char* kRead[] = {
    "Response",          "Request",        "CSendEvents",      "BiEventCommon",      "BiEventBrightvale",
    "SGetResActivities", "SGetPersonas",   "SGetShopConfig",   "SListAnnouncements", "SGetTestGroups",
    "SUploadFile",       "SGetResBundles", "SListLeaderboard", "SBindApple",         "SListInvited",
};

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
  static const auto quiet = engine::SetLogSink([](engine::Severity, const std::string&) {});
  if (!size) return 0;
  std::unique_ptr<Protocol::Message> message = Protocol::NewMessage(kRead[data[0] % std::size(kRead)]);
  std::unique_ptr<Protocol::Message> again(message->New());
  bool whole = message->ParseFromArray(data + 1, static_cast<int>(size - 1));
  Protocol::LogText(*message);  // damaged bytes leave what was read up to there
  std::string bytes = Protocol::Encode(*message);
  if (whole && (!again->ParseFromString(bytes) || again->ByteSizeLong() != bytes.size())) __builtin_trap();
  return 0;
}
