#include "game/sdk/base/table_manager.h"

#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/app.h"

namespace Vantrel {

std::string TableManager::Text(std::string_view rowClass) const {
  std::string name = Lower(rowClass);
  for (std::size_t at; (at = name.find("table")) != name.npos;) name.erase(at, 5);
  name += ".json";
  if (!kShipping)
    if (std::optional<std::string> tried = Folder(DataFolder() + "/TestConfig").Read(name)) return *tried;
  Bytes text = LoadAsset(Cat(folder_, "/", name));
  return text ? *text : "";
}

}  // namespace Vantrel
