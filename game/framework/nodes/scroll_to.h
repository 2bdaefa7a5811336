// Lists that are moved until a certain row shows. For the usual case the list itself does it: JumpTo, GlideTo.
#pragma once

#include "engine/ui/scroll_view.h"

namespace Vantrel {
using namespace engine;

// Where a horizontal list has to stand so that the target's left edge (0), middle (0.5) or right edge (1) is in the middle.
float CalculateHorizontalNormalizedPosition(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment);
void HorizontallyAlign(const Ref<ScrollView>& view, const Ref<Node>& target, float alignment);
// Moves content that hangs from the view's upper or left edge until the target is so far from it; `direction` 0: sideways.
void ScrollToTarget(const Ref<Node>& content, const Ref<ScrollView>& view, const Ref<Node>& target, int offset, int direction);

}  // namespace Vantrel
