#pragma once

#include <string>

namespace Vantrel {

std::string GetItemText(int itemId, int count);  // "x3"; of what lasts for a time "1.5h"
std::string GetItemText(int itemId, int least, int most);  // "x2-3"; "x3" when they are the same

}  // namespace Vantrel
