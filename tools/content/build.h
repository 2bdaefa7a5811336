// Makes the game's assets of the authored files, as content/build.txt says, and only what has changed since the last time.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace content {

// Throws std::runtime_error with a line for each thing that is wrong: "content/build.txt:12: there is no file ...". What could
// be made is there then, and what could not be is as it was before.
void Build(const std::filesystem::path& content, const std::filesystem::path& output);

void MakeIcon(const std::filesystem::path& drawing, const std::filesystem::path& output);  // a PNG for the window

// The same lines as compilers print them, which editors know: "content/build.txt:12: error: there is no file ...".
std::string AsErrors(std::string_view lines);

}  // namespace content
