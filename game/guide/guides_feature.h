// Connects the tutorials with the hooks and events of other folders. The classes call a tutorial a guide.
#pragma once

#include "game/framework/feature.h"

namespace Vantrel {

class Guides : public Feature {
 public:
  Guides();
};
void EndGuides();  // ends all running tutorials without saving them as finished

}  // namespace Vantrel
