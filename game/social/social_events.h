// What friends and letters tell those who show them.
#pragma once

#include <string>
#include <vector>

#include "game/framework/events.h"

namespace Vantrel::EventEnum {
// clang-format off: one event a line
EVENT(REFRESH_SYSTEM_MAIL);                          // the server has told which letters there are
EVENT(CLAIMED_SYSTEM_MAIL_REWARD, std::string);      // letter: it has left the list
EVENT(REFRESH_FRIEND_MAIL);                          // the same of gifts,
EVENT(REFRESH_FACEBOOK_FRIENDS);                     // and of who may still have or be asked for one
EVENT(CLAIMED_FRIEND_GIFT, std::string);             // gift
EVENT(REPLIED_FRIEND_GIFT, std::string);             // gift
EVENT(SENTTO_FRIEND_GIFT, std::vector<std::string>);    // friends
EVENT(ASKEDFOR_FRIEND_GIFT, std::vector<std::string>);  // friends
// clang-format on
}  // namespace Vantrel::EventEnum
