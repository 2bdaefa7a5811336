// The tabs over a window of the kit, each with the labels "Text1" and "Text2".
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

void ShowTab(const Ref<Node>& tab, bool isSelected);

}  // namespace Vantrel
