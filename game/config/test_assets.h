// Assets for tests, kept in memory.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/assets.h"

namespace Vantrel {
using namespace engine;

// A base class for test fixtures.
class TestAssets {
 protected:
  explicit TestAssets(std::map<std::string, std::string> initialFiles) : files(std::move(initialFiles)) {
    AddAssetSource([this](const std::string& path) -> Bytes {
      auto file = files.find(path);
      return file == files.end() ? nullptr : std::make_shared<std::string>(file->second);
    });
  }
  ~TestAssets() { ClearAssetSources(); }
  std::map<std::string, std::string> files;  // by path, in lower case
};

// Replaces the first occurrence of `old` and returns the text.
inline std::string Replaced(std::string text, std::string_view old, std::string_view replacement) {
  if (std::size_t at = text.find(old); at != text.npos) text.replace(at, old.size(), replacement);
  return text;
}

}  // namespace Vantrel
