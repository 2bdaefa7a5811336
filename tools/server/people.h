// The accounts that players can sign in with during development, and their friends: content/live/people.json.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tools/server/offer.h"

namespace Vantrel::ServerSide {
struct Call;

struct Person {
  std::string id, name, email, picture;
  std::string profile;  // a file of content/live/profiles: how far he has come before anybody signs in
  std::vector<std::string> friends;
  bool SignsIn() const { return !friends.empty(); }  // the others send energy each day, and answer
};
std::vector<Person> People(Call& call);
Person PersonNamed(Call& call, const std::string& id);  // without a name when there is none
std::vector<Person> FriendsOf(Call& call, const std::string& id);

// A service, "facebook" or "apple", gives the token to who signs in there.
std::string TokenOf(Call& call, const std::string& service, const std::string& person);
std::optional<std::string> PersonWithToken(Call& call, const std::string& service, const std::string& token);

std::int64_t NewPlayer(Call& call);
std::optional<std::int64_t> PlayerOf(Call& call, const std::string& service, const std::string& person);
std::string PersonOf(Call& call, const std::string& service);  // whom the player is bound to; "" when to nobody

}  // namespace Vantrel::ServerSide
