// How pictures are coloured. Each material that is in use costs a draw call of its own.
//
//   Plain                     picture times colour
//   Grey                      without its colours
//   Fill                      towards _FillColor by _FillPhase (0 .. 1), with a rim of _OutlineWidth units in that colour
//   RoundHole, RectHole       a veil that is open around _Center (x, y in the node's units; z, w: half size of a rectangle):
//                             _Silder is the round hole's radius, _Gradient the width of its soft rim
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace engine {

ENUM(Look, Plain, Grey, Fill, RoundHole, RectHole);

class Material final : public Object {
 public:
  static Ref<Material> Make(Look look);
  Ref<Material> Copy() const;

  Look look = Look::Plain;
  void Set(const std::string& name, Colour value);  // also for four numbers
  void Set(const std::string& name, float value) { Set(name, Colour{value, 0, 0, 0}); }
  Colour Get(const std::string& name) const;        // 0s when it was never set
  const std::vector<std::pair<std::string, Colour>>& values() const { return values_; }

 private:
  Material() = default;
  std::vector<std::pair<std::string, Colour>> values_;
};

}  // namespace engine
