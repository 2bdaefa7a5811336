#include "game/debug/inspector/collections.h"

#include <algorithm>
#include <numeric>

#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/debug/inspector/gui_tools.h"
#include "game/debug/inspector/inspector.h"

namespace Vantrel {

template <class F>
static void ForEach(const InspectedValue& collection, F call) {  // key, element
  collection.type->container->each(collection.data, &call, [](void* context, std::string_view key, const void* element) {
    (*static_cast<F*>(context))(key, const_cast<void*>(element));
  });
}

std::size_t CountOf(const InspectedValue& collection) {
  std::size_t count = 0;
  ForEach(collection, [&](std::string_view, void*) { ++count; });
  return count;
}

// Records and objects in a list may be held elsewhere too: a longer list would move them, a shorter one take them away.
std::string Resize(const InspectedValue& list, std::size_t size) {
  constexpr std::size_t kMost = 1'000'000;
  const Type& element = *list.type->element;
  if (size > kMost) return Cat("a list can't be made longer than ", kMost);
  std::vector<std::string> kept;
  ForEach(list, [&](std::string_view, void* each) {
    if (kept.size() < size) WriteJson(element, each, kept.emplace_back());
  });
  list.type->container->clear(list.data);
  for (std::size_t i = 0; i < size; ++i) {
    void* added = list.type->container->add(list.data, {});
    if (i < kept.size()) ReadJson(element, added, kept[i]);
  }
  return {};
}

std::string CutName(std::string key) {
  std::erase(key, '\n');
  return key.size() < 28 ? key : Cat(key.substr(0, 12), "...", key.substr(key.size() - 12));
}

// ---- which are shown

std::string ShownElements::Key(std::size_t i) const { return KeyOf(shown_[i]); }

void ShownElements::Forget() {
  elements_ = {};
  keys_ = {};
  shown_ = {};
}

void ShownElements::Read(const InspectedValue& collection, const InspectorOptions& options) {
  const bool isMap = collection.type->kind == Kind::Map, named = collection.type->element->kind == Kind::Reference;
  const std::size_t before = elements_.size();
  bool changed = false;
  elements_.clear();
  ForEach(collection, [&](std::string_view key, void* element) {
    const std::size_t i = elements_.size();
    elements_.push_back(element);
    if (!isMap && !named) return;
    std::string name;
    if (!isMap) key = name = Cat(i, " ", NameOfObject(collection.type->element->reference->get(element)));
    if (i == keys_.size()) keys_.emplace_back();
    if (keys_[i] == key) return;
    keys_[i] = key;
    changed = true;
  });
  keys_.resize(isMap || named ? elements_.size() : 0);
  lastRead = Time().unscaledTime;
  if (elements_.size() < static_cast<std::size_t>(std::max(0, options.showSearchAtSize))) text.clear();
  if (FollowTyping() || changed || before != elements_.size()) Choose(isMap);
}

// Half a second after the last letter; while somebody types on and on, once a second.
bool ShownElements::FollowTyping() {
  const double now = Time().unscaledTime;
  const bool pauses = now - typedAt_ > 0.5;
  if (text != typed_) {
    if (pauses) typingSince_ = now;
    typedAt_ = now;
    typed_ = text;
  }
  if (text == filter_) return false;
  if (!text.empty() && now - typedAt_ <= 0.5 && now - std::max(typingSince_, filteredAt_) <= 1) return false;
  filter_ = text;
  filteredAt_ = now;
  return true;
}

void ShownElements::Choose(bool sorts) {
  shown_.resize(elements_.size());
  std::iota(shown_.begin(), shown_.end(), 0);
  if (!filter_.empty()) std::erase_if(shown_, [&](std::size_t i) { return KeyOf(i).find(filter_) == std::string::npos; });
  if (!sorts) return;
  std::vector<std::int64_t> numbers(elements_.size());
  const bool areNumbers =
      std::all_of(shown_.begin(), shown_.end(), [&](std::size_t i) { return ReadNumber(keys_[i], numbers[i]); });
  std::stable_sort(shown_.begin(), shown_.end(),
                   [&](std::size_t a, std::size_t b) { return areNumbers ? numbers[a] < numbers[b] : keys_[a] < keys_[b]; });
}

// ---- drawing

bool GUIContainerTools::EditDict(Inspector& inspector, const std::string& path, const InspectedValue& collection) {
  for (auto& [other, elements] : shown_)
    if (Time().unscaledTime - elements.lastRead > 1) elements.Forget();  // it isn't looked at any more
  ShownElements& elements = shown_[path];
  elements.Read(collection, inspector.options);
  if (elements.All() >= static_cast<std::size_t>(std::max(0, inspector.options.showSearchAtSize))) {
    GUITools::Id id("Search");
    GUITools::TextField("Search: ", elements.text);
  }
  return Traversal(inspector, path, collection, elements, 0, elements.size());
}

bool GUIContainerTools::Traversal(Inspector& inspector, const std::string& path, const InspectedValue& collection,
                                  const ShownElements& elements, std::size_t start, std::size_t end) {
  const std::size_t page = static_cast<std::size_t>(std::max(2, inspector.options.listBucketSize));
  bool changed = false;
  if (end - start <= page) {
    for (std::size_t i = start; i < end; ++i) {
      const std::string key = elements.Key(i);
      changed |= inspector.Inspect(CutName(key), Cat(path, ".", key),
                                   {collection.type->element, elements.Element(i), collection.fixed, collection.stored});
    }
    return changed;
  }
  std::size_t group = page;
  while (group * page < end - start) group *= page;
  for (std::size_t first = start; first < end; first += group) {
    const std::size_t next = std::min(end, first + group);
    const std::string place = Cat(path, "[", elements.Key(first), "~", elements.Key(next - 1), "]");
    GUITools::Id id(place);
    bool& open = inspector.isFoldout[place];
    open = GUITools::Foldout(open, CutName(elements.Key(first)) + ", ...");
    GUITools::Indent indent;
    if (open) changed |= Traversal(inspector, path, collection, elements, first, next);
  }
  return changed;
}

}  // namespace Vantrel
