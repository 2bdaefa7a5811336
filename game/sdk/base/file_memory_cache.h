// Files from the network that were shown a moment ago, such as the pictures of friends. From any thread.
#pragma once

#include <cstddef>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

namespace Vantrel {

class FileMemoryCacheManager {
 public:
  using Data = std::shared_ptr<const std::string>;
  static constexpr std::size_t maxMemoryCacheSize = 50 << 20, maxSingleFileMemoryCacheSize = 5 << 20;
  static FileMemoryCacheManager& Instance();

  void AddDataToMemoryCache(const std::string& key, Data data);  // the longest unused ones make room; too large ones aren't kept
  Data GetDataFromMemoryCache(const std::string& key);           // nullptr when it isn't there
  void ClearMemoryCache();
  std::size_t CurrentMemoryCacheSize() const;

 private:
  struct CacheEntry {
    std::string key;
    Data data;
  };
  using Entries = std::list<CacheEntry>;
  void Remove(Entries::iterator entry);

  mutable std::mutex lock_;
  Entries entries_;  // the longest unused first
  std::unordered_map<std::string, Entries::iterator> byKey_;
  std::size_t size_ = 0;
};

}  // namespace Vantrel
