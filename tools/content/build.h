// Makes the game's assets of the authored files, as content/build.txt says, and only what has changed since the last time.
#pragma once

#include <filesystem>

namespace content {

// Throws std::runtime_error with a line for each thing that is wrong: "content/art/ui/kit/slot.svg: error: ...". What could
// be made is there then, and what could not be is as it was before.
void Build(const std::filesystem::path& content, const std::filesystem::path& output);

}  // namespace content
