// Clicks that nothing else gets in the way of.
#pragma once

#include <functional>

#include "engine/base/object.h"

namespace engine {
class Button;
}  // namespace engine

namespace Vantrel {
using namespace engine;

// The click's work runs at the end of its frame, if the button still lives, and no other tap gets through before the next.
void AddClickListener(const Ref<Button>& button, std::function<void()> action);

}  // namespace Vantrel
