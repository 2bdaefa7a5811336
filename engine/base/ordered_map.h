// A map that keeps the order in which it was filled: rules of the game rely on that order.
#pragma once

#include <cstddef>
#include <functional>
#include <stdexcept>
#include <utility>
#include <vector>

namespace engine {

// Where entries stand, by the hash of their keys. It knows neither, so that it is compiled only once.
class KeyIndex {
 public:
  static constexpr std::size_t kNone = -1;
  bool Empty() const { return places_.empty(); }
  void Clear();
  void Add(std::size_t hash, std::size_t entry);
  // The entries that have this hash, one after the other. Begin with place 0.
  std::size_t Next(std::size_t hash, std::size_t& place) const;

 private:
  struct Place {
    std::size_t hash, entry = kNone;
  };
  std::vector<Place> places_;  // a power of two, at most half of them taken; who finds one taken goes to the next
  std::size_t taken_ = 0;
};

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
      if (!index_.Empty()) index_.Add(Hash(key), i);
    }
    return entries_[i].second;
  }
  bool Erase(const K& key) {
    std::size_t i = IndexOf(key);
    if (i == entries_.size()) return false;
    entries_.erase(entries_.begin() + i);
    index_.Clear();
    return true;
  }
  void Clear() {
    entries_.clear();
    index_.Clear();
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
    if (index_.Empty())
      for (std::size_t i = 0; i < entries_.size(); ++i) index_.Add(Hash(entries_[i].first), i);
    std::size_t place = 0;
    for (std::size_t i; (i = index_.Next(Hash(key), place)) != KeyIndex::kNone;)
      if (entries_[i].first == key) return i;
    return entries_.size();
  }
  static std::size_t Hash(const K& key) { return std::hash<K>()(key); }
  std::vector<Entry> entries_;
  mutable KeyIndex index_;  // empty until it is worth it
};

}  // namespace engine
