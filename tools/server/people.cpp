#include "tools/server/people.h"

#include "engine/base/cipher.h"
#include "engine/base/text.h"
#include "tools/server/command.h"

namespace Vantrel::ServerSide {
using engine::Cat;

std::vector<Person> People(Call& call) {
  std::vector<Person> people;
  for (const Json& row : call.offer.File("live/people.json"))
    people.push_back({row.at("id"), row.at("name"), row.value("email", ""), row.value("picture", ""),
                      row.value("friends", std::vector<std::string>())});
  return people;
}

Person PersonNamed(Call& call, const std::string& id) {
  for (Person& person : People(call))
    if (person.id == id) return person;
  return {id};
}

std::vector<Person> FriendsOf(Call& call, const std::string& id) {
  std::vector<Person> friends;
  for (const std::string& other : PersonNamed(call, id).friends) friends.push_back(PersonNamed(call, other));
  return friends;
}

std::string TokenOf(Call& call, const std::string& service, const std::string& person) {
  return Cat(person, ".", engine::Hex(engine::HmacSha256(Cat(service, " ", person), call.secret)));
}

std::optional<std::string> PersonWithToken(Call& call, const std::string& service, const std::string& token) {
  std::string person = token.substr(0, token.find('.'));
  return token == TokenOf(call, service, person) ? std::optional(std::move(person)) : std::nullopt;
}

}  // namespace Vantrel::ServerSide
