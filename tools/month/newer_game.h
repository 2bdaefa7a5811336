// A profile that a newer game has stored: more members, offers, items, hotels than this one knows.
#pragma once

#include <string>

namespace Vantrel {

std::string OfNewerGame(const std::string& profile, bool hasNewHotel);
int PartsOfNewerGame(const std::string& profile);  // how many of its members are still there

}  // namespace Vantrel
