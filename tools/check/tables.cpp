#include "tools/check/tables.h"

#include <fstream>
#include <iterator>
#include <unordered_set>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/config/events/event_configs.h"
#include "game/config/tables.h"
#include "game/config/user_groups/user_group_config_manager.h"

namespace content {

namespace fs = std::filesystem;
using namespace engine;
using namespace Vantrel::Config;

struct TableFile {
  std::string_view name;
  const Type& tables;
  std::string (*mistakes)(std::string_view file, std::string_view json);
};

template <class Tables>
static std::string Read(std::string_view file, std::string_view json) {
  Tables tables;
  std::string wrong = Mistakes(file, json, FromJson(tables, json));
  return wrong.empty() ? ReadTables(tables, file, json) : wrong;
}

template <class Tables>
static TableFile File(std::string_view name) {
  return {name, TypeOf<Tables>(), &Read<Tables>};
}

static const std::vector<TableFile>& Files() {
  static const std::vector<TableFile> files = {
      File<GameTables>("game.json"),
      File<WorldTables>("world.json"),
      File<MapTables>("mapconfigs.json"),
      File<UserGroup::UserGroupTables>("usergroup.json"),
      File<PrivilegeCardTables>("eventprivilegecard.json"),
      File<RecallTables>("eventrecall.json"),
      File<ValentineTables>("eventvalentine.json"),
      File<WinStreakTables>("eventwinstreak.json"),
  };
  return files;
}

static std::string TextOf(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

void CheckTables(const fs::path& content, std::vector<std::string>& mistakes) {
  if (!fs::exists(content / "tables")) return;
  for (const auto& entry : fs::recursive_directory_iterator(content / "tables"))
    for (const TableFile& file : Files()) {
      if (entry.path().filename() != file.name) continue;
      std::string wrong = file.mistakes(entry.path().string(), TextOf(entry.path()));
      if (!wrong.empty()) mistakes.push_back(wrong);
    }
}

// Names that follow a ".", a "->" or a "::".
static void CollectReads(std::string_view code, std::unordered_set<std::string>& names) {
  auto inWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
  for (std::size_t at = 1; at < code.size(); ++at) {
    if (!inWord(code[at]) || (code[at - 1] != '.' && code[at - 1] != '>' && code[at - 1] != ':')) continue;
    std::size_t end = at;
    while (end < code.size() && inWord(code[end])) ++end;
    names.emplace(code.substr(at, end - at));
    at = end;
  }
}

std::vector<std::string> FindUnreadColumns(const std::vector<fs::path>& code) {
  std::unordered_set<std::string> read;
  for (const fs::path& folder : code)
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      std::string name = entry.path().filename().string();
      if ((name.ends_with(".cpp") && !name.ends_with("_test.cpp")) || name.ends_with(".h"))
        CollectReads(TextOf(entry.path()), read);
    }
  std::vector<std::string> unread;
  for (const TableFile& file : Files())
    for (const Member& table : file.tables.members)
      for (const Member& column : table.type->element->members)
        if (column.type && !read.contains(column.name)) unread.push_back(Cat(file.name, ": ", table.name, ".", column.name));
  return unread;
}

}  // namespace content
