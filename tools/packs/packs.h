// Makes resource packs of the game's assets, and what a resource server and the app's package hold of them. Only what has changed
// since the last time; the same assets give the same bytes.
#pragma once

#include <filesystem>

namespace packs {

// OUTPUT/server is what any web server can serve: android/Version.1.txt and android/v1_0_0/ui/hotelui.ab.
// OUTPUT/app is what a package brings along: the packs of the first start, the version file and the settings.
//
// Throws std::runtime_error with a line for each thing that is wrong.
void Build(const std::filesystem::path& assets, const std::filesystem::path& output);

}  // namespace packs
