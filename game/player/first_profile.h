// What a new player begins with.
#pragma once

namespace Vantrel {

void SeedFirstProfile();  // once an installation

}  // namespace Vantrel
