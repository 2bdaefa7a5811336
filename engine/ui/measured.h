// What layout groups and size fitters ask of a component: how large would you like to be?
#pragma once

#include "engine/base/math.h"

namespace engine {

class Measured {
 public:
  virtual Vec2 PreferredSize(float availableWidth) = 0;  // canvas units; the width is infinite when nothing limits it

 protected:
  ~Measured() = default;
};

}  // namespace engine
