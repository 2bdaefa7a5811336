// Whether a tap would reach a node. Keys that stand for a tap, such as the back key, may press only a button that the player
// could tap.
#pragma once

#include "engine/base/object.h"

namespace engine {

class Node;

bool IsInteractable(const Ref<Node>& node);  // false if taps are disabled for the node or a node above it, as in a closing window
bool IsInFront(const Ref<Node>& node);  // a tap on the node's centre hits the node or a descendant first
bool IsTappable(const Ref<Node>& node);  // both

}  // namespace engine
