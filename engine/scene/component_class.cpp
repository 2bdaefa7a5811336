#include "engine/scene/component_class.h"

#include <map>
#include <stdexcept>

#include "engine/base/text.h"

namespace engine {

namespace {

struct Registry {
  std::map<std::string_view, ComponentClass> byName;
  std::map<std::type_index, const ComponentClass*> byCppType;
};

Registry& TheRegistry() {
  static Registry registry;
  return registry;
}

}  // namespace

void AddComponentClass(const ComponentClass& added) {
  auto [entry, isNew] = TheRegistry().byName.emplace(added.name, added);
  if (!isNew) throw std::logic_error(Cat("there are two component classes called ", added.name));
  TheRegistry().byCppType[added.cppType] = &entry->second;
}

const ComponentClass* FindComponentClass(std::string_view name) {
  const auto& byName = TheRegistry().byName;
  auto found = byName.find(name);
  return found == byName.end() ? nullptr : &found->second;
}

const ComponentClass* ComponentClassOf(const Component& component) {
  const auto& byCppType = TheRegistry().byCppType;
  auto found = byCppType.find(typeid(component));
  return found == byCppType.end() ? nullptr : found->second;
}

std::vector<std::string_view> ComponentClassNames() {
  std::vector<std::string_view> names;
  for (const auto& [name, componentClass] : TheRegistry().byName) names.push_back(name);
  return names;
}

}  // namespace engine
