// Components that change how all below them is drawn.
#pragma once

#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace engine {

// What lies below is drawn as one group, sorted among all canvases by layer and order; equal ones by their place in the tree.
// A canvas that doesn't override the sorting draws where its node stands, like everything else.
class Canvas : public Component {
  DESCRIBED(Canvas, Component);
  FIELD(bool, overrideSorting, true);
  FIELD(std::string, sortingLayer);  // "" is the first one; others are named with SetSortingLayers
  FIELD(int, sortingOrder);
};
void SetSortingLayers(std::vector<std::string> fromBackToFront);

// Fades, and switches off the taps of, all below.
class CanvasGroup : public Component {
  DESCRIBED(CanvasGroup, Component);
  FIELD(float, alpha, 1);
  FIELD(bool, interactable, true);
  FIELD(bool, blocksRaycasts, true);
};

// Shows what lies below only inside its node's rectangle, or inside the picture of an Image on the same node.
class Mask : public Component {
  DESCRIBED(Mask, Component);
  FIELD(bool, byPicture);
};

}  // namespace engine
