#include "game/sdk/base/table_manager.h"

#include "engine/base/assets.h"
#include "engine/base/text.h"

namespace Vantrel {

std::string TableManager::Text(std::string_view rowClass) const {
  std::string name = Lower(rowClass);
  for (std::size_t at; (at = name.find("table")) != name.npos;) name.erase(at, 5);
  Bytes text = LoadAsset(Cat(folder_, "/", name, ".json"));
  return text ? *text : "";
}

}  // namespace Vantrel
