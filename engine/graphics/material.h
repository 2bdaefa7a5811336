// How pictures are coloured. What is grey, or filled with a pure colour such as red, mixes with all else; each other material in use
// costs draw calls of its own.
//
//   Plain         picture times colour
//   Grey          without its colours
//   Fill          towards _FillColor by _FillPhase (0 .. 1); _OutlineWidth units around the whole shape are filled too
//   RoundHole     a veil with a hole around _Center, in the node's units, of the radius _Silder or _Radius: 0 closes it
//                 _Extend draws it out into a pill, by so much.
//   RectHole      the same as large as _Extend
//                 The last _Gradient units towards the hole's edge are soft.
//
// All but Grey know _Color, which multiplies the result, and _ColorMask: 8 red + 4 green + 2 blue + 1 alpha may change the target.
// In templates: material="RoundHole _Silder=90 _Gradient=40". Who names the same material shares it; a Copy is one's own.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace engine {

ENUM(Look, Plain, Grey, Fill, RoundHole, RectHole);

class Material final : public Object {
 public:
  static Ref<Material> Make(Look look);
  Ref<Material> Copy() const;

  Look look = Look::Plain;
  void Set(std::string_view parameter, Colour value);  // four numbers, a colour or not; an unknown name throws
  void Set(std::string_view parameter, float value) { Set(parameter, Colour{value, 0, 0, 0}); }
  Colour Get(std::string_view parameter) const;

 private:
  Material();
  std::array<Colour, 10> values_;  // as in the list of names
};

bool ReadText(std::string_view text, Ref<Material>& material);  // "": none
std::string WhatIsWrong(std::string_view text, const Ref<Material>*);
void WriteText(const Ref<Material>& material, std::string& out);

}  // namespace engine
