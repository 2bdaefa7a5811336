// Pushes bubbles apart that lie over each other.
#pragma once

#include <functional>
#include <vector>

#include "game/home/force_directed.h"

namespace Vantrel {

class IFDGNode {
 public:
  virtual ~IFDGNode() = default;
  virtual float Size() const = 0;      // how far from each other two of them have to be
  virtual int Id() const = 0;
  virtual bool IsPin() const = 0;      // it doesn't move
  virtual Vec2 GetPosition() const = 0;
};

class BubbleFDG {
 public:
  using SetPosition = std::function<void(int id, Vec2 position)>;
  // Tells once where each that may move comes to rest, before it returns.
  void StartSimulatePos(const std::vector<IFDGNode*>& items, const SetPosition& onSetPosition);

  float fdgRepulsion = 900000, fdgDamping = 0.2f, fdgThreadhold = 0.1f, fdgStiffness = 81.76f, fdgMovableNodeMass = 3;

 private:
  Graph graph_;
};

}  // namespace Vantrel
