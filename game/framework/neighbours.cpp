#include "game/framework/neighbours.h"

namespace Vantrel {

Neighbours& TheNeighbours() {
  static Neighbours neighbours;
  return neighbours;
}

}  // namespace Vantrel
