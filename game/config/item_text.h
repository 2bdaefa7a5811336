// The count of an item, as windows show it.
#pragma once

#include <string>

namespace Vantrel {

std::string GetItemText(int itemId, int count);  // "x3"; "1.5h" for an item with a duration
std::string GetItemText(int itemId, int min, int max);  // "x2-3"; "x3" if min and max are 3

}  // namespace Vantrel
