// Energy that friends give each other. A friend gets one gift and one request a day.
#include "engine/base/text.h"
#include "game/protocol/gift.pb.h"
#include "tools/server/command.h"
#include "tools/server/people.h"

namespace Vantrel::ServerSide {
using engine::Cat;

constexpr std::int64_t kGiftLives = 30 * kDay;

static void Give(Call& call, const std::string& from, const std::string& to, GiftStatus status) {
  call.db.Do("INSERT INTO gifts (sender, receiver, status, created) VALUES (?, ?, ?, ?)", from, to, int{status}, call.now);
}

// Sent or asked for today.
static bool HasToday(Call& call, const std::string& from, const std::string& to, GiftStatus open, GiftStatus done) {
  return call.db
      .Get<int>("SELECT 1 FROM gifts WHERE sender = ? AND receiver = ? AND status IN (?, ?) AND created >= ?", from, to, int{open},
                int{done}, DayOf(call.now))
      .has_value();
}

static void Help(Call& call, std::int64_t id, const std::string& helper, const std::string& asked) {
  call.db.Do("UPDATE gifts SET status = ? WHERE id = ?", int{HELPED}, id);
  Give(call, helper, asked, SENT);
}

// Those whom nobody plays.
static void LetFriendsWrite(Call& call, const std::string& me) {
  for (const Person& person : FriendsOf(call, me)) {
    if (person.SignsIn()) continue;
    if (!HasToday(call, person.id, me, SENT, CLAIMED)) Give(call, person.id, me, SENT);
    for (std::int64_t id : call.db.All<std::int64_t>("SELECT id FROM gifts WHERE sender = ? AND receiver = ? AND status = ?", me,
                                                     person.id, int{ASKED}))
      Help(call, id, person.id, me);
  }
}

static ErrorCode ListGifts(Call& call, const CListGifts&, SListGifts& answer) {
  const std::string me = PersonOf(call, "facebook");
  if (me.empty()) return SUCCESS;
  IfThereIsRoom([&] { LetFriendsWrite(call, me); });
  for (auto& [id, sender, receiver, status, created] : call.db.All<std::string, std::string, std::string, int, std::int64_t>(
           "SELECT id, sender, receiver, status, created FROM gifts WHERE (sender = ? OR receiver = ?) AND created > ? ORDER BY id "
           "DESC",
           me, me, call.now - kGiftLives)) {
    Gift& gift = *answer.add_gifts();
    gift.set_gift_id(id);
    gift.set_sender_facebook_id(sender);
    gift.set_receiver_facebook_id(receiver);
    gift.set_gift_status(static_cast<GiftStatus>(status));
    gift.set_expire(static_cast<std::uint64_t>(created + kGiftLives));
    gift.set_is_today(DayOf(created) == DayOf(call.now));
  }
  return SUCCESS;
}

template <class Ids>
static ErrorCode Write(Call& call, const Ids& targets, GiftStatus open, GiftStatus done) {
  const std::string me = PersonOf(call, "facebook");
  const std::vector<Person> friends = FriendsOf(call, me);
  for (const std::string& target : targets) {
    if (std::none_of(friends.begin(), friends.end(), [&](const Person& person) { return person.id == target; }))
      return call.Refuse(Cat(target, " is no friend"));
    if (!HasToday(call, me, target, open, done)) Give(call, me, target, open);
  }
  return SUCCESS;
}
static ErrorCode SendGifts(Call& call, const CSendGifts& request, SSendGifts&) {
  return Write(call, request.target_facebook_ids(), SENT, CLAIMED);
}
static ErrorCode AskGifts(Call& call, const CAskGifts& request, SAskGifts&) {
  return Write(call, request.target_facebook_ids(), ASKED, HELPED);
}

static ErrorCode ClaimGifts(Call& call, const CClaimGifts& request, SClaimGifts& answer) {
  const std::string me = PersonOf(call, "facebook");
  for (const std::string& id : request.gift_ids())
    if (call.db.Do("UPDATE gifts SET status = ? WHERE id = ? AND receiver = ? AND status IN (?, ?)", int{CLAIMED}, IdOf(id), me,
                   int{SENT}, int{CLAIMED}))
      answer.add_gift_ids(id);
  return SUCCESS;
}

static ErrorCode ReplyGifts(Call& call, const CReplyGifts& request, SReplyGifts& answer) {
  const std::string me = PersonOf(call, "facebook");
  for (const std::string& id : request.gift_ids()) {
    auto asked = call.db.Get<std::int64_t, std::string, int>(
        "SELECT id, sender, status FROM gifts WHERE id = ? AND receiver = ? AND status IN (?, ?)", IdOf(id), me, int{ASKED},
        int{HELPED});
    if (!asked) continue;
    const auto& [number, asker, status] = *asked;
    if (status == ASKED) Help(call, number, me, asker);
    answer.add_gift_ids(id);
  }
  return SUCCESS;
}

const Commands kFriendCommands = {
    {"GET /api/gift", ListGifts},         {"POST /api/gift/send", SendGifts},   {"POST /api/gift/ask", AskGifts},
    {"POST /api/gift/claim", ClaimGifts}, {"POST /api/gift/reply", ReplyGifts},
};

}  // namespace Vantrel::ServerSide
