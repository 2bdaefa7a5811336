// Finds a way through a map's points. It stops as soon as the end comes into sight, and its estimate favours points far from
// the end, so a longer way may win: the maps are drawn for the ways that it finds.
#pragma once

#include "game/level/walk/point_graph.h"

namespace Vantrel {

class AStar2 {
 public:
  bool findPath(Ref<PointNode> start, Ref<PointNode> end);
  PointPath& path() { return path_; }  // the end first
  bool isEnd = false;                  // it was reached, or there is no way

 private:
  bool search();
  float manhattan(const PointNode& node) const;
  float diagonal(const PointNode& node) const;
  void buildPath();

  PointPath open_, closed_;
  Ref<PointNode> endNode_, startNode_;
  PointPath path_;
};

}  // namespace Vantrel
