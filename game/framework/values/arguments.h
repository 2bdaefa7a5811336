// Arguments for windows and scenes that are opened by name. Their number and types depend on the window or scene.
#pragma once

#include <any>
#include <vector>

namespace Vantrel {

using Arguments = std::vector<std::any>;

}  // namespace Vantrel
