// Registers the guides with the hooks of the libraries below.
#pragma once

#include "game/framework/feature.h"

namespace Vantrel {

class Guides : public Feature {
 public:
  Guides();
};
void EndGuides();  // call it when the player leaves the hotel

}  // namespace Vantrel
