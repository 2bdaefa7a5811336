#include "engine/scene/component_class.h"

#include <map>

namespace engine {

static std::map<std::string_view, ComponentClass>& Classes() {
  static std::map<std::string_view, ComponentClass> classes;
  return classes;
}

void AddComponentClass(const ComponentClass& c) { Classes().emplace(c.name, c); }

const ComponentClass* FindComponentClass(std::string_view name) {
  auto found = Classes().find(name);
  return found == Classes().end() ? nullptr : &found->second;
}

const ComponentClass* ComponentClassOf(const Component& component) {
  static std::map<std::type_index, const ComponentClass*> byType;
  if (byType.size() != Classes().size())
    for (auto& [name, c] : Classes()) byType[c.id] = &c;
  auto found = byType.find(typeid(component));
  return found == byType.end() ? nullptr : found->second;
}

std::vector<std::string_view> ComponentClassNames() {
  std::vector<std::string_view> names;
  for (auto& [name, c] : Classes()) names.push_back(name);
  return names;
}

}  // namespace engine
