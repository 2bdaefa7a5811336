#include "game/home/bubble_layout.h"

#include "engine/base/log.h"

namespace Vantrel {

void BubbleFDG::StartSimulatePos(const std::vector<IFDGNode*>& items, const SetPosition& onSetPosition) {
  constexpr int kMostSteps = 50;
  constexpr float kStep = 0.03f;
  Guarded("BubbleFDG", [&] {
    graph_.Clear();
    for (const IFDGNode* item : items)
      graph_.AddNode({.ID = Cat("bubble_", item->Id()),
                      .mass = fdgMovableNodeMass,
                      .initialPosition = item->GetPosition(),
                      .Pinned = item->IsPin(),
                      .size = item->Size(),
                      .id = item->Id()});

    ForceDirected solver(graph_, fdgStiffness, fdgRepulsion, fdgDamping);
    solver.Threadshold = fdgThreadhold;
    solver.customApplyCoulombsLaw = [&](const GraphNode& a, const GraphNode& b, ForceDirected::Point& p, ForceDirected::Point& q) {
      const bool overlap = (a.size + b.size) * 0.5f >= (p.position - q.position).Length() + 0.1f;
      if (overlap && &a != &b) solver.Repel(a, b, p, q);
    };
    for (int step = 0; step < kMostSteps && !solver.WithinThreashold; ++step) solver.Calculate(kStep);
    solver.EachNode([&](const GraphNode& node, ForceDirected::Point& point) {
      if (!node.Pinned) Guarded("a bubble's new place", [&] { onSetPosition(node.id, point.position); });
    });
  });
}

}  // namespace Vantrel
