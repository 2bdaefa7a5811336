// Keeps what lies in the corners of a window clear of the rounded ends of long screens.
//
//   corners_.Add(GetItem("CloseButton"), CornerFit::Right);   // moves right there
//   corners_.Fit();                                            // each time the window opens
#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

class CornerFit {
 public:
  enum Way { Left = -1, Right = 1 };
  void Add(const Ref<Node>& part, Way way);  // where it stands on a usual screen
  void Fit() const;

 private:
  struct Part {
    Ref<Node> node;
    float x, moved;
  };
  std::vector<Part> parts_;
};

}  // namespace Vantrel
