#include "engine/base/random.h"

namespace engine {

Random& TheRandom() {
  static Random random;
  return random;
}

}  // namespace engine
