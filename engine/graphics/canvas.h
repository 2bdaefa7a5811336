// Components that change how all below them is drawn.
#pragma once

#include "engine/base/describe.h"
#include "engine/graphics/picture.h"
#include "engine/scene/component.h"

namespace engine {

// What lies below is drawn as one group, sorted among all canvases by layer and order; equal ones by their place in the tree.
// A canvas that doesn't override the sorting draws where its node stands, like everything else.
class Canvas : public Component {
  DESCRIBED(Canvas, Component);
  FIELD(bool, overrideSorting, true);
  FIELD(std::string, sortingLayer);  // named with SetSortingLayers
  FIELD(int, sortingOrder);
  FIELD(int, lifted);                // the share of its order that Lift has added

 public:
  void Lift(int by);  // it, and each canvas that is put below it from now on
  void OnCreate() override { OnParentChanged(); }
  void OnParentChanged() override;
  void Surround(Painter& painter) override;
};
void SetSortingLayers(std::vector<std::string> fromBackToFront);  // "" among them: where all others are
int SortingLayerPlace(std::string_view name);

// Fades, and switches off the taps of, all below.
class CanvasGroup : public Component {
  DESCRIBED(CanvasGroup, Component);
  FIELD(float, alpha, 1);
  FIELD(bool, interactable, true);
  FIELD(bool, blocksRaycasts, true);

 public:
  void Surround(Painter& painter) override;
};

// Shows its node and all below only inside the node's rectangle, or where a picture stretched to it isn't clear.
class Mask : public Component {
  DESCRIBED(Mask, Component);
  FIELD(Picture, picture);

 public:
  void Surround(Painter& painter) override;
};

}  // namespace engine
