#include "engine/base/random.h"

namespace engine {

Random& Chance() {
  static Random random;
  return random;
}

}  // namespace engine
