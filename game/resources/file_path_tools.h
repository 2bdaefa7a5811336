// Where packs lie: on the device, in the app, and on the resource server.
//
// Names come from servers too, so paths are made here and nowhere else: one that would lead out of its folder gives "".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"
#include "game/sdk/base/configuration_controller.h"

namespace Vantrel {
using namespace engine;

struct FilePathTools {
  static constexpr char targetName[] = "android";
  static inline std::string persistentDataPath_Platform;                    // the download folder
  static inline std::string streamingAssetsPath_Platform;                   // the app's own packs; "" in a run from loose assets
  static void SetFolders(const std::string& data, const std::string& app);  // first of all

  static Folder Downloads() { return Folder(persistentDataPath_Platform); }
  static std::string GetBundleLoadPath(std::string_view name) { return Downloads().PathOf(name); }
  static bool IsFileExists(std::string_view path) { return Downloads().Has(path); }
  static bool IsInApp(std::string_view pack);  // in its package: it serves as long as the download folder has none
  static std::string AssetBundleDownloadPath();             // on the server
  static std::string NormalizePath(std::string_view path);  // with "/" only
  static bool IsSafe(std::string_view name);                // a file below the folder that it is for, whoever gave the name

  // What lies in a folder, in order; empty with a log line when there is no such folder. The names match the pattern, a regular
  // expression that ignores case.
  static std::vector<std::string> GetFiles(const std::string& folder, const std::string& pattern);
  static std::vector<std::string> GetDirectories(const std::string& folder, const std::string& pattern);
  static std::vector<std::string> GetFiles(const std::string& folder);  // all the way down, those of inner folders first
};

struct AssetUtils {
  static std::optional<std::string> BuildFileMd5(const std::string& path);  // nothing when it can't be read
};

enum class GroupEnum { Common, Config, Map, World, HomeRoom };
struct AssetBundleEnum {
  static constexpr const char* GroupNames[] = {"CommonRes", "ConfigRes", "MapRes", "WorldRes", "HomeRes"};
  static std::string Name(GroupEnum group) { return GroupNames[static_cast<int>(group)]; }
};

// The configuration of the plug-ins lies enciphered in the app.
struct EncryptDecrypt {
  static std::string Encrypt(std::string_view text);                 // "" for ""
  static std::optional<std::string> Decrypt(std::string_view text);  // nothing when it is damaged
};

}  // namespace Vantrel
