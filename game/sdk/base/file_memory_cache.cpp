#include "game/sdk/base/file_memory_cache.h"

namespace Vantrel {

FileMemoryCacheManager& FileMemoryCacheManager::Instance() {
  static FileMemoryCacheManager instance;
  return instance;
}

void FileMemoryCacheManager::Remove(Entries::iterator entry) {
  size_ -= entry->data->size();
  byKey_.erase(entry->key);
  entries_.erase(entry);
}

void FileMemoryCacheManager::AddDataToMemoryCache(const std::string& key, Data data) {
  if (key.empty() || !data || data->size() >= maxSingleFileMemoryCacheSize) return;
  std::lock_guard lock(lock_);
  if (auto old = byKey_.find(key); old != byKey_.end()) Remove(old->second);
  while (size_ + data->size() > maxMemoryCacheSize) Remove(entries_.begin());
  size_ += data->size();
  byKey_[key] = entries_.insert(entries_.end(), {key, std::move(data)});
}

FileMemoryCacheManager::Data FileMemoryCacheManager::GetDataFromMemoryCache(const std::string& key) {
  std::lock_guard lock(lock_);
  auto found = byKey_.find(key);
  if (found == byKey_.end()) return nullptr;
  entries_.splice(entries_.end(), entries_, found->second);
  return found->second->data;
}

void FileMemoryCacheManager::ClearMemoryCache() {
  std::lock_guard lock(lock_);
  entries_.clear();
  byKey_.clear();
  size_ = 0;
}

std::size_t FileMemoryCacheManager::CurrentMemoryCacheSize() const {
  std::lock_guard lock(lock_);
  return size_;
}

}  // namespace Vantrel
