// Tables that a server may send along: the game has a file of its own for when it doesn't.
#pragma once

#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/config/table.h"

namespace Vantrel::Config {

// Whether the text is an object with all tables of the type.
bool HasTables(const Type& type, std::string_view json);

// Takes the text when it has all tables (or, with `anyTable`, when it can be read), else the game's file. False, and the tables
// stay as they were, when neither can be read.
template <class Tables>
bool ReadEventTables(Tables& tables, const std::string& text, const std::string& ownFile, bool anyTable = false) {
  if (!text.empty() && (anyTable || HasTables(TypeOf<Tables>(), text))) {
    std::string wrong = ReadTables(tables, Cat("the server's ", Lower(TypeOf<Tables>().name)), text);
    if (wrong.empty()) return true;
    LogError(wrong);
  }
  Bytes own = LoadAsset(ownFile + ".json");
  if (!own || own->empty()) return LogError("Load ", ownFile, " error!"), false;
  std::string wrong = ReadTables(tables, ownFile + ".json", *own);
  if (!wrong.empty()) LogError(wrong);
  return wrong.empty();
}

}  // namespace Vantrel::Config
