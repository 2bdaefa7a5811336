// A map that keeps the order in which it was filled: rules of the game rely on that order.
#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<K, V>;  // don't change a key in place

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> entries) {
    for (const Entry& e : entries) (*this)[e.first] = e.second;
  }
  V* Find(const K& key) {
    std::size_t i = IndexOf(key);
    return i < entries_.size() ? &entries_[i].second : nullptr;
  }
  const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Has(const K& key) const { return Find(key) != nullptr; }
  V& At(const K& key) {  // throws when missing
    if (V* v = Find(key)) return *v;
    throw std::out_of_range("the map has no such key");
  }
  const V& At(const K& key) const { return const_cast<OrderedMap*>(this)->At(key); }
  V& operator[](const K& key) {
    std::size_t i = IndexOf(key);
    if (i == entries_.size()) {
      entries_.emplace_back(key, V{});
      if (!index_.empty()) index_.emplace(key, i);
    }
    return entries_[i].second;
  }
  bool Erase(const K& key) {
    std::size_t i = IndexOf(key);
    if (i == entries_.size()) return false;
    entries_.erase(entries_.begin() + i);
    index_.clear();
    return true;
  }
  void Clear() {
    entries_.clear();
    index_.clear();
  }
  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries_ == b.entries_; }

 private:
  static constexpr std::size_t kFew = 16;  // up to here a walk is faster than a hash
  std::size_t IndexOf(const K& key) const {
    if (entries_.size() <= kFew) {
      std::size_t i = 0;
      while (i < entries_.size() && !(entries_[i].first == key)) ++i;
      return i;
    }
    if (index_.size() != entries_.size()) {
      index_.clear();
      for (std::size_t i = 0; i < entries_.size(); ++i) index_.emplace(entries_[i].first, i);
    }
    auto found = index_.find(key);
    return found == index_.end() ? entries_.size() : found->second;
  }
  std::vector<Entry> entries_;
  mutable std::unordered_map<K, std::size_t> index_;  // empty until it is worth it
};

}  // namespace engine
