// What the player pays flies from its counter to what it buys.
#pragma once

#include <functional>

#include "engine/scene/node.h"

namespace Vantrel::CurrencyUtils {
using namespace engine;

// A copy of `icon`, from its place to the target; it arrives `scaleTo` times as large. `arrived` always comes, at once when there
// is nothing that could fly.
void FlyCurrencyItem(int resourceId, const Ref<Node>& icon, const Ref<Node>& target, float seconds, float scaleTo,
                     std::function<void()> arrived);

}  // namespace Vantrel::CurrencyUtils
