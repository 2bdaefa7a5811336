// Who comes out of a group of guests: the person, the car, the voice.
#pragma once

#include <string>

namespace Vantrel::GuestManager {

std::string GetGuestAvatar(int groupId);  // whom the hotel has fewest of; "": the group is empty or missing
std::string GetViechleAvtar(int groupId);
void PlayHappyLeaveSound(const std::string& avatar);
void PlaySighSound(const std::string& avatar);

}  // namespace Vantrel::GuestManager
