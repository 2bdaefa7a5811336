#pragma once

#include <string>

namespace Vantrel {

std::string GetItemText(int itemId, int count);  // "x3"; of what lasts for a time "1.5h"

}  // namespace Vantrel
