// Tables with a file each: TableManager::Instance().GetTable<TableRoom_Level>() reads configs/home/room_level.json.
//
// The file's name is that of the row's class in lower case, without "table". Nothing is kept: ask once and keep the rows.
// To try other numbers on a device without a new build, put the file into the folder TestConfig of the player's data; released games
// don't look there.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/framework/manager.h"

namespace Vantrel {

class TableManager : public Manager<TableManager> {
 public:
  void InitLocation(std::string folder) { folder_ = std::move(folder); }

  template <class T>
  std::vector<T> GetTable() const {  // empty when there is no such file; throws what is wrong with a damaged one
    return DeSerialize<T>(Text(engine::TypeOf<T>().name));
  }
  template <class T>
  std::optional<T> GetTableByID(int id) const {
    for (T& row : GetTable<T>())
      if (row.id == id) return std::move(row);
    return std::nullopt;
  }
  // A list of rows, or {"v": the list}.
  template <class T>
  static std::vector<T> DeSerialize(const std::string& json) {
    engine::OrderedMap<std::string, std::vector<T>> members;
    if (json.empty()) return {};
    engine::JsonResult read = json[0] == '{' ? engine::FromJson(members, json) : engine::FromJson(members["v"], json);
    if (!read) throw std::runtime_error(engine::Mistakes(engine::TypeOf<T>().name, json, read));
    return std::move(members["v"]);
  }

 private:
  std::string Text(std::string_view rowClass) const;
  std::string folder_;
};

}  // namespace Vantrel
