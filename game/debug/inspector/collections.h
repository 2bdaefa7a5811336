// How the inspector shows lists and maps of any length: a search, and groups that open one page at a time.
#pragma once

#include <map>
#include <string>
#include <vector>

namespace Vantrel {

class Inspector;
struct InspectedValue;
struct InspectorOptions;

// The elements of one collection, and which of them are shown. They may lie elsewhere in the next frame, so they are read in each;
// what is sorted and searched stays until the keys change.
class ShownElements {
 public:
  void Read(const InspectedValue& collection, const InspectorOptions& options);
  std::size_t All() const { return elements_.size(); }
  std::size_t size() const { return shown_.size(); }
  std::string Key(std::size_t i) const;  // by its place among those that are shown
  void* Element(std::size_t i) const { return elements_[shown_[i]]; }

  std::string text;  // that is searched for, as it is typed
  double lastRead = 0;
  void Forget();  // all but the search

 private:
  bool FollowTyping();
  void Choose(bool sorts);
  std::string KeyOf(std::size_t element) const { return keys_.empty() ? std::to_string(element) : keys_[element]; }

  std::vector<void*> elements_;
  std::vector<std::string> keys_;  // of a list of plain values there are none: they are counted
  std::vector<std::size_t> shown_;
  std::string filter_, typed_;
  double typingSince_ = 0, typedAt_ = -10, filteredAt_ = -10;  // seconds
};

class GUIContainerTools {
 public:
  bool EditDict(Inspector& inspector, const std::string& path, const InspectedValue& collection);

 private:
  bool Traversal(Inspector& inspector, const std::string& path, const InspectedValue& collection, const ShownElements& elements,
                 std::size_t start, std::size_t end);
  std::map<std::string, ShownElements> shown_;  // by path
};

std::size_t CountOf(const InspectedValue& collection);
std::string Resize(const InspectedValue& list, std::size_t size);  // what is wrong with that; "" when nothing
std::string CutName(std::string key);                             // to what has room before a value

}  // namespace Vantrel
