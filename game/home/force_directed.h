// Lays a graph out by forces: its nodes push each other away, its edges are springs, and each step moves what isn't pinned.
//
//   ForceDirected solver(graph, 81.76f, 40000, 0.5f);
//   while (!solver.WithinThreashold) solver.Calculate(0.03f);
//
// Both laws can be replaced; bubble_layout.cpp does so.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace Vantrel {
using namespace engine;

struct GraphNode {
  std::string ID;
  float mass = 1;
  std::optional<Vec2> initialPosition;  // none: anywhere near the middle
  bool Pinned = false;
  float size = 0;                       // for laws that ask for it
  int id = 0;
};
struct GraphEdge {
  std::string ID;
  std::string source, target;           // IDs of nodes
  float length = 1;
};
struct Graph {
  std::vector<GraphNode> nodes;
  std::vector<GraphEdge> edges;
  void AddNode(GraphNode node);         // in place of one with the same ID
  void Clear() { nodes.clear(), edges.clear(); }
};

class ForceDirected {
 public:
  struct Point {
    Vec2 position, velocity, acceleration;
    float mass = 1;
    void ApplyForce(Vec2 force) { acceleration += force / mass; }
  };
  struct Spring {
    Point *point1, *point2;
    float Length, K;
  };
  struct Near {
    const GraphNode* node = nullptr;
    Point* point = nullptr;
    std::optional<float> distance;      // none: there are no nodes
  };

  ForceDirected(Graph& graph, float stiffness, float repulsion, float damping)
      : Stiffness(stiffness), Repulsion(repulsion), Damping(damping), graph(graph) {}

  float Stiffness, Repulsion, Damping;
  float Threadshold = 0.01f;            // of the energy: below it, all have come to rest
  bool WithinThreashold = false;
  bool AttractToCenter = false;
  std::function<void(const GraphNode&, const GraphNode&, Point&, Point&)> customApplyCoulombsLaw;
  std::function<void(const GraphEdge&)> customApplyDefaultHookesLaw;
  Graph& graph;

  void Calculate(float timeStep);       // each pair of nodes is taken twice, once in each order
  void Repel(const GraphNode& a, const GraphNode& b, Point& p, Point& q) const;  // the harder the nearer they are

  Point& GetPoint(const GraphNode& node);  // made when it is first asked for, as springs are
  Spring GetSpring(const GraphEdge& edge);
  void EachEdge(const std::function<void(const GraphEdge&, const Spring&)>& action);
  void EachNode(const std::function<void(const GraphNode&, Point&)>& action);
  Near Nearest(Vec2 position);
  void Clear();

 private:
  Point& PointOf(const std::string& id);
  const Spring* KnownBetween(const std::string& from, const std::string& to) const;
  void Pull(const GraphEdge& edge);
  std::map<std::string, Point> points_;  // by the node's ID
  std::map<std::string, Spring> springs_;
};

}  // namespace Vantrel
