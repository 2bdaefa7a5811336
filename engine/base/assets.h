// The game's pictures, templates, tables and sounds by path, wherever they lie.
//
// Paths ignore case, doubled slashes and a leading slash: "UI//Common/X" is "ui/common/x".
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::shared_ptr<const std::string>;       // nullptr: there is no such asset
using AssetSource = std::function<Bytes(const std::string& path)>;  // the path is normalised

std::string NormalPath(std::string_view path);

void AddAssetSource(AssetSource source);  // asked before those added earlier
void ClearAssetSources();
void AssetsChanged();            // a source has more than before
bool NewAssetsSince(std::size_t& seen);  // true once after each change, and the first time: then what was read is read anew
AssetSource AssetFolder(std::string folder);  // a folder whose files have lower-case names

Bytes LoadAsset(std::string_view path);
// Told by whoever can't make anything of an asset's bytes; set by who can get others.
inline std::function<void(std::string_view path)> onDamagedAsset = [](std::string_view) {};

// Names by which authored files call an asset that isn't loaded with them: "template", "text", "sound". The check of the
// content tells all there are; in the game nobody does, and every name is taken for known.
void SetKnownNames(std::string_view kind, std::vector<std::string> names);
std::string CheckName(std::string_view kind, std::string_view name);  // "" or "there is no sound sfx_tpa, did you mean sfx_tap"

}  // namespace engine
