#include "game/config/events/event_tables.h"

#include <algorithm>

#include "engine/base/json_tree.h"

namespace Vantrel::Config {

bool HasTables(const std::vector<std::string_view>& names, std::string_view json) {
  const auto object = ParseTree(json);
  return object.is_object() &&
         std::all_of(names.begin(), names.end(), [&](std::string_view name) { return object.contains(name); });
}

bool HasTables(const Type& type, std::string_view json) {
  std::vector<std::string_view> names;
  for (const Member& table : type.members) names.push_back(table.name);
  return HasTables(names, json);
}

}  // namespace Vantrel::Config
