// Shows gifts in the windows of the welcome-back event, and flies them to their counters when they are claimed.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

constexpr float kGiftFlySeconds = 1.2f;

// Adds a cell with icon and count to `list` for each item. The template needs the children Image and Text.
void ShowGifts(const Ref<Node>& list, const std::string& cellTemplate, const std::vector<int>& items,
               const std::vector<int>& counts);
// If `from` is the list of cells, each item starts at its own cell. Otherwise all start at `from`.
void FlyGifts(const Ref<Node>& from, const std::vector<int>& items, const std::vector<int>& counts);

// Opens a small box with a title and the gifts, which points at the node `at`.
void ShowGiftsTip(const std::string& title, const std::vector<int>& items, const std::vector<int>& counts, const Ref<Node>& at);

}  // namespace Vantrel
