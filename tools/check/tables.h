// The game's tables: what doesn't fit their rows, and columns that nothing reads.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content {

// "content/tables/CommonConfig/game.json:12: there is no key CostDiamnd, did you mean CostDiamond"
void CheckTables(const std::filesystem::path& content, std::vector<std::string>& mistakes);

// Numbers of items, products and offers that no row has, and lists that don't go together.
void CheckReferences(const std::filesystem::path& content, std::vector<std::string>& mistakes);

// "game.json: items.FlyImage", as far as source files tell: a column counts as read when anything of its name is.
std::vector<std::string> FindUnreadColumns(const std::vector<std::filesystem::path>& code);

}  // namespace content
