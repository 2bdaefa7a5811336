// What players pass on to others: an invitation, something they have achieved, a new hotel, a picture. Each is a link to a page of the
// game's server, which shows what it is and leads to the game.
#pragma once

#include <string>

namespace Vantrel::ShareModel {

void MessagerInvite();
void SystemInvite();  // by the system's own way alone
void ShareAchievement(const std::string& name);
void ShareRestaurant(int hotel);

struct Shared {
  std::string title, text, link, picture;  // the last one an address
};
void Share(Shared shared);  // as a message, else by the system's own way, else with Facebook

// The server keeps the picture, a JPEG, and the link leads there. `more` follows in the link: "room=2".
void UploadImageAndShare(std::string picture, const std::string& page, const std::string& name, const std::string& title,
                         const std::string& text, const std::string& more = "");

std::string CombineUrl(const std::string& page, const std::string& query);  // of the server, in the player's language
std::string CombineImageUrl(const std::string& folder, const std::string& name);
std::string EscapeUrl(std::string_view text);  // as it may stand in a query

}  // namespace Vantrel::ShareModel
