// Things made of assets, kept for good: read when they are first asked for, and again only when they were missing and more
// assets have come since.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/assets.h"
#include "engine/base/log.h"

namespace engine {

template <class T>
class ReadOnce {
 public:
  // nullptr, with a log line, when `read` throws.
  template <class F>
  const T* Get(std::string_view path, F&& read) {
    auto known = entries_.find(path);
    if (known == entries_.end()) known = entries_.emplace(path, Entry()).first;
    Entry& entry = known->second;
    if (entry.value || !NewAssetsSince(entry.seen)) return entry.value.get();
    try {
      entry.value = std::make_unique<T>(read());
    } catch (const std::exception& e) {
      LogError(path, ": ", e.what());
    }
    return entry.value.get();
  }

 private:
  struct Entry {
    std::unique_ptr<T> value;
    std::size_t seen = 0;
  };
  std::map<std::string, Entry, std::less<>> entries_;
};

}  // namespace engine
