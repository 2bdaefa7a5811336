#include "game/resources/file_path_tools.h"

#include <algorithm>
#include <filesystem>
#include <regex>

#include "build_settings.h"
#include "engine/base/cipher.h"
#include "engine/base/log.h"

namespace Vantrel {

namespace fs = std::filesystem;

void FilePathTools::SetFolders(const std::string& data, const std::string& app) {
  persistentDataPath_Platform = Cat(data, "/DownLoad/", targetName);
  streamingAssetsPath_Platform = app.empty() ? "" : Cat(app, "/", targetName);
}

bool FilePathTools::IsInApp(std::string_view pack) {
  return !streamingAssetsPath_Platform.empty() && Folder(streamingAssetsPath_Platform).Has(pack);
}

std::string FilePathTools::AssetBundleDownloadPath() { return ConfigurationController::Instance().ResServerURL + targetName; }

std::string FilePathTools::NormalizePath(std::string_view path) {
  std::string normal(path);
  std::replace(normal.begin(), normal.end(), '\\', '/');
  return normal;
}

bool FilePathTools::IsSafe(std::string_view name) {
  const bool isAbsolute = name.starts_with('/') || name.starts_with('\\');
  const bool isRefused = Downloads().PathOf(name).empty();  // PathOf refuses ".", ".." and null characters
  return !name.empty() && !isAbsolute && !name.ends_with('/') && !isRefused;
}

enum class EntryKind { File, Folder };

static std::vector<std::string> ListEntries(EntryKind kind, const std::string& folder, const std::string& pattern) {
  std::vector<std::string> found;
  try {
    std::regex names(pattern, std::regex::icase);
    for (const auto& entry : fs::directory_iterator(folder))
      if (entry.is_directory() == (kind == EntryKind::Folder) && std::regex_search(entry.path().filename().string(), names))
        found.push_back(entry.path().generic_string());
  } catch (const std::exception& e) {
    LogError(kind == EntryKind::Folder ? "Get directories failed from : " : "Get files failed from : ", folder, "\n", e.what());
    return {};
  }
  std::sort(found.begin(), found.end());
  return found;
}
std::vector<std::string> FilePathTools::GetFiles(const std::string& folder, const std::string& pattern) {
  return ListEntries(EntryKind::File, folder, pattern);
}
std::vector<std::string> FilePathTools::GetDirectories(const std::string& folder, const std::string& pattern) {
  return ListEntries(EntryKind::Folder, folder, pattern);
}
std::vector<std::string> FilePathTools::GetFiles(const std::string& folder) {
  std::vector<std::string> files;
  for (const std::string& inner : GetDirectories(folder, ""))  // "" matches all names
    for (std::string& file : GetFiles(inner)) files.push_back(std::move(file));
  for (std::string& file : GetFiles(folder, ""))
    if (!file.ends_with(".meta")) files.push_back(std::move(file));
  return files;
}

std::optional<std::string> AssetUtils::BuildFileMd5(const std::string& path) {
  std::string digest = Md5OfFile(path);
  if (digest.empty()) return std::nullopt;
  return digest;
}

std::string EncryptDecrypt::Encrypt(std::string_view text) {
  return text.empty() ? "" : ToBase64(EncryptAes128Ecb(text, BuildSettings::kPluginsKey));
}

std::optional<std::string> EncryptDecrypt::Decrypt(std::string_view text) {
  if (text.empty()) return "";
  auto bytes = FromBase64(text);
  return bytes ? DecryptAes128Ecb(*bytes, BuildSettings::kPluginsKey) : std::nullopt;
}

}  // namespace Vantrel
