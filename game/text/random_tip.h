#pragma once

#include <string>

namespace Vantrel::GameTextUtils {

std::string GetRandomTip();  // a gameplay tip for the loading screen; "" before the texts are loaded

}  // namespace Vantrel::GameTextUtils
