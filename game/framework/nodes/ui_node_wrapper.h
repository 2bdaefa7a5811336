// Parts of windows with a class of their own.
#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/node.h"

namespace engine {
class Button;
}  // namespace engine

namespace Vantrel {
using namespace engine;

// A part of a window that binds its children by path. Its node may die before it.
class UINodeWrapper {
 public:
  explicit UINodeWrapper(Ref<Node> node) : node_(std::move(node)) {}
  virtual ~UINodeWrapper() = default;
  const Ref<Node>& node() const { return node_; }
  void SetActive(bool active) const;  // also when it is gone

  Ref<Node> TryGetItem(std::string_view path) const { return node_ ? node_->Find(path) : nullptr; }
  Ref<Node> GetItem(std::string_view path) const;  // a missing one is logged
  template <class T>
  Ref<T> GetItem(std::string_view path) const {
    Ref<Node> item = GetItem(path);
    Ref<T> found = item ? item->Get<T>() : nullptr;
    if (item && !found) LogMissing(path);
    return found;
  }
  Ref<Button> BindButton(std::string_view path, std::function<void()> action) const;  // its only listener

 private:
  void LogMissing(std::string_view path) const;
  Ref<Node> node_;
};

}  // namespace Vantrel
