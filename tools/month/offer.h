// What a GameServer offers, in a folder of its own in which it can change from one request to the next.
#pragma once

#include <random>
#include <string>

namespace Vantrel {

void MakeOffer(const std::string& folder);  // all that content has
// Each event is withdrawn, ended by hand, emptied, or speaks of things that the game doesn't know. Sales end.
void ChangeOffer(const std::string& folder, std::mt19937& chance);

}  // namespace Vantrel
