// What kind of screen the game is on. The tests differ, each for what it decides: keep them apart.
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

bool IsLE_16_10();          // the longer side is 1.605 times the shorter or less: windows have a tablet form, "..._IPAD"
bool IsWideScreenDevice();  // width / height is 1.5 or less: the network overlay and the map downloads
bool IsPadScreen();         // height / width is below 1.6
// Shows the child for this kind of screen, hides the other one, and gives the shown one.
Ref<Node> GetParObjByPlatform(const Ref<Node>& parent, std::string_view tabletChild, std::string_view phoneChild);

}  // namespace Vantrel
