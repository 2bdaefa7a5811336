// What a new player begins with.
#pragma once

namespace Vantrel {

void SeedFirstProfile();  // once a profile

}  // namespace Vantrel
