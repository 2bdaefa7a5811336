#include "engine/base/input.h"

namespace engine {

Input& TheInput() {
  static Input input;
  return input;
}

}  // namespace engine
