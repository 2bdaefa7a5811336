// Where and how each command travels, as the schemas in game/protocol say beside it.
#pragma once

#include <map>
#include <string_view>

#include "game/protocol/extra_rows.h"

namespace Vantrel {

struct APIConfig {
  using Entries = std::map<std::string_view, APIEntry>;  // by the request's name: "CGetProfile"
  static const Entries& APIEntries();
  static Entries Load(std::string_view extension);  // the name of the only one to add to the common commands; "": all
};

}  // namespace Vantrel
