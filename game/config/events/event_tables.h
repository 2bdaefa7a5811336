// Tables that a server may send along: the game has a file of its own for when it doesn't.
#pragma once

#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "game/config/table.h"

namespace Vantrel::Config {

// Whether the text is an object with all these tables, or all of the type.
bool HasTables(const std::vector<std::string_view>& names, std::string_view json);
bool HasTables(const Type& type, std::string_view json);

// False, and the tables stay as they were, when the text can't be read.
template <class Tables>
bool ReadServerTables(Tables& tables, const std::string& text) {
  if (text.empty()) return false;
  std::string wrong = ReadTables(tables, Cat("the server's ", TypeOf<Tables>().name), text);
  if (!wrong.empty()) LogError(wrong);
  return wrong.empty();
}

// Takes the text when it has all tables (with `anyTable`, when it can be read at all), else the game's own file.
template <class Tables>
bool ReadEventTables(Tables& tables, const std::string& text, const std::string& ownFile, bool anyTable = false) {
  if ((anyTable || HasTables(TypeOf<Tables>(), text)) && ReadServerTables(tables, text)) return true;
  Bytes own = LoadAsset(ownFile + ".json");
  if (!own || own->empty()) return LogError("Load ", ownFile, " error!"), false;
  std::string wrong = ReadTables(tables, ownFile + ".json", *own);
  if (!wrong.empty()) LogError(wrong);
  return wrong.empty();
}

}  // namespace Vantrel::Config
