// Values whose number and types only the receiver knows: where a window or a scene is named by data.
#pragma once

#include <any>
#include <vector>

namespace Vantrel {

using Arguments = std::vector<std::any>;

}  // namespace Vantrel
