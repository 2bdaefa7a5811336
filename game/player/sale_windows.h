// Windows that the rules below them ask for. Each sets its own opener; until then a log line says what is missing.
#pragma once

#include <functional>

#include "engine/base/log.h"

namespace Vantrel {

struct SaleWindows {
  std::function<void(int itemId)> purchaseItem = [](int itemId) { engine::LogWarning("nothing sells item ", itemId); };
  std::function<void()> purchaseLife = [] { engine::LogWarning("nothing sells energy"); };
};
inline SaleWindows saleWindows;

}  // namespace Vantrel
