// The version files of the app and of the download folder. Used by the version manager's own files only.
#pragma once

#include <memory>

#include "game/resources/version_info.h"

namespace Vantrel {

inline constexpr char versionFileName[] = "Version.txt";

std::shared_ptr<VersionInfo> AppVersionFile();     // a new copy each time; without packs when the app has none
std::shared_ptr<VersionInfo> StoredVersionFile();  // empty when it is missing or damaged
bool StoreVersionFile(const VersionInfo& info);

}  // namespace Vantrel
