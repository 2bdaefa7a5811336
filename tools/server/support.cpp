// What players write to the support, and what it answers by itself: content/live/support.json.
#include "engine/base/text.h"
#include "game/protocol/user_complain.pb.h"
#include "tools/server/command.h"
#include "tools/server/offer.h"

namespace Vantrel::ServerSide {

constexpr std::size_t kLongestMessage = 2000;  // letters

static ErrorCode TakeComplaint(Call& call, const CSendUserComplainMessage& request, SSendUserComplainMessage&) {
  const UserComplainMessage& letter = request.message();
  std::size_t letters = 0;
  for (std::size_t at = 0; at < letter.message().size(); ++letters) engine::NextLetter(letter.message(), at);
  if (!letters || letters > kLongestMessage) return call.Refuse("a letter has 1 to 2000 letters");
  call.db.Do("INSERT INTO complaints (player, created, message, email, details) VALUES (?, ?, ?, ?, ?)", call.player, call.now,
             letter.message(), letter.email(), letter.SerializeAsString());
  return SUCCESS;
}

// The first answer whose words occur.
static std::string AnswerTo(const std::string& message, bool isFirst, const Json& support) {
  const std::string lower = engine::Lower(message);
  for (const Json& answer : support.at("answers"))
    for (const std::string word : answer.at("words"))
      if (lower.find(word) != lower.npos) return answer.at("message");
  return support.at(isFirst ? "first" : "else");
}

static ErrorCode ListComplaints(Call& call, const CListUserComplainMessage&, SListUserComplainMessage& answer) {
  const Json& support = call.offer.File("live/support.json");
  const std::int64_t after = support.at("after_seconds").get<std::int64_t>() * 1000;
  auto add = [&](const std::string& message, std::int64_t created, UserComplainMessage::MessageType type) {
    UserComplainMessage& shown = *answer.add_messages();
    shown.set_message(message);
    shown.set_created_at(static_cast<std::uint64_t>(created));
    shown.set_message_type(type);
  };
  for (const auto& [message, created] : call.db.All<std::string, std::int64_t>(
           "SELECT message, created FROM complaints WHERE player = ? ORDER BY id", call.player)) {
    const bool isFirst = answer.messages().empty();
    add(message, created, UserComplainMessage::COMPLAIN);
    if (created + after <= call.now)
      add(call.offer.Text(AnswerTo(message, isFirst, support), call.Language()), created + after, UserComplainMessage::REPLY);
  }
  return SUCCESS;
}

const Commands kSupportCommands = {
    {"POST /api/user_complain", TakeComplaint},
    {"GET /api/user_complain", ListComplaints},
};

}  // namespace Vantrel::ServerSide
