// What a window of the welcome back gives: a row of things, each with its number, that fly to their counters in the end.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

constexpr float kPresentsFly = 1.2f;  // seconds

// A cell for each below `list`, from a template with an Image and a Text.
void ShowPresents(const Ref<Node>& list, const std::string& cell, const std::vector<int>& items, const std::vector<int>& counts);
void FlyPresents(const Ref<Node>& from, const std::vector<int>& items, const std::vector<int>& counts);

void ShowPresentsTip(const std::string& title, const std::vector<int>& items, const std::vector<int>& counts, const Ref<Node>& at);

}  // namespace Vantrel
