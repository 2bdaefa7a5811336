// Who comes out of a group of guests: the person, the car, the voice.
#pragma once

#include <string>

namespace Vantrel::GuestManager {

std::string GetGuestAvatar(int groupId);  // one who isn't in the hotel yet, if there is such; "": the group is empty or missing
std::string GetViechleAvtar(int groupId);
void PlayHappyLeaveSound(const std::string& avatar);
void PlaySighSound(const std::string& avatar);

}  // namespace Vantrel::GuestManager
