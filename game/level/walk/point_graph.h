// The points on which everybody in a hotel stands and walks, and the layers in which they are drawn.
//
// The map scene's node "Path" holds them: a child "15_50" is point 15, whose visitors are drawn in layer 50; its child "16" is
// a way from there to point 16. "Path/OrderInLayer" holds a canvas for each layer, named by the layer's number.
#pragma once

#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

class PointNode : public Component {
  DESCRIBED(PointNode, Component);

 public:
  std::vector<Weak<PointNode>> connects;  // where one can walk from here; Weak, as they point at each other
  int id = 0;
  int orderInLayer = 0;                   // the sorting order that who arrives here takes

  // Written by the last search that came by.
  Weak<PointNode> parent;
  float g = 0, h = 0, f = 0;
};

using PointPath = std::vector<Ref<PointNode>>;

// Reads the whole graph when it is added to "Path".
class PointNodeParent : public Component {
  DESCRIBED(PointNodeParent, Component);

 public:
  PointPath GetPath(int from, int to);  // both included, in walking order; empty when there is no way
  Ref<PointNode> GetNodeByID(int id) const;
  Vec2 GetNodePosById(int id) const;    // in the units of "Path"; (0, 0) when there is no such point
  int GetLayerByName(int named) const;  // the sorting order of a layer's number; 0 when there is none
  Ref<Node> GetLayer(int order);        // the canvas with that sorting order, made when it is missing
  void ClearCanvas();                   // drops canvases made by GetLayer that stand empty, a few at a time

  void OnCreate() override;
  void OnFrame(float seconds) override;

 private:
  void ReadPoints();
  void ReadLayers();
  void Connect();

  OrderedMap<int, Ref<PointNode>> points_;
  OrderedMap<int, int> layerOrders_;              // a layer's number to its sorting order
  OrderedMap<int, Ref<Node>> canvases_;  // a sorting order to its canvas, in the order they became known
  std::vector<int> madeOrders_;              // those made by GetLayer
  Ref<Node> layersNode_;
  int count_ = 0;                              // of canvases so far; names new ones
  float _Elapsed = 0;                          // since the last ClearCanvas
};

}  // namespace Vantrel
