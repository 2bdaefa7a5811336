#include "engine/graphics/material.h"

namespace engine {

Ref<Material> Material::Make(Look look) {
  Ref<Material> material = new Material;
  material->look = look;
  return material;
}

Ref<Material> Material::Copy() const {
  Ref<Material> copy = Make(look);
  copy->values_ = values_;
  return copy;
}

void Material::Set(const std::string& name, Colour value) {
  for (auto& [known, old] : values_)
    if (known == name) {
      old = value;
      return;
    }
  values_.emplace_back(name, value);
}

Colour Material::Get(const std::string& name) const {
  for (auto& [known, value] : values_)
    if (known == name) return value;
  return {0, 0, 0, 0};
}

}  // namespace engine
