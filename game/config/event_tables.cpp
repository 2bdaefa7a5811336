#include "game/config/event_tables.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace Vantrel::Config {

bool HasTables(const Type& type, std::string_view json) {
  nlohmann::json object = nlohmann::json::parse(json, nullptr, false);
  return object.is_object() &&
         std::all_of(type.members.begin(), type.members.end(), [&](const Member& table) { return object.contains(table.name); });
}

}  // namespace Vantrel::Config
