// The scene is a tree of nodes. Each node has a place, a size, and components that make it do something.
//
// Every node is a rectangle: it hangs with its pivot at `position` from a point of its parent's rectangle (the anchor; the
// parent's centre unless said otherwise). A stretched node (anchorMin != anchorMax) grows with its parent by that share.
// Sizes and places are worked out when they are asked for, never stored: they are right at any moment, also on hidden nodes.
#pragma once

#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Node final : public Object {
  DESCRIBED(Node);
  FIELD(std::string, name);
  FIELD(std::string, tag);
  FIELD(std::string, layer);                // what is on the layer "OutUI" exists, but no camera draws it; "": the parent's
  FIELD(Vec3, position);                    // of the pivot, from the anchor
  FIELD(Vec3, rotation);                    // degrees; z turns, y = 180 mirrors
  FIELD(Vec3, scale, 1, 1, 1);
  FIELD(Vec2, size);                        // beyond the stretched share of the parent's size
  FIELD(Vec2, anchorMin, 0.5f, 0.5f);
  FIELD(Vec2, anchorMax, 0.5f, 0.5f);
  FIELD(Vec2, pivot, 0.5f, 0.5f);

 public:
  // ---- making and ending
  static Ref<Node> Create(std::string name, Ref<Node> parent);  // an empty parent: the scene's root
  static Ref<Node> CreateLoose(std::string name);  // without hooks until it gets a parent; destroy it if it never does
  Ref<Node> Clone(Ref<Node> parent) const;  // a deep copy; references inside the copied tree point to the copies
  Ref<Node> CloneLoose() const;
  void Destroy();                           // missing at once; leaves the tree, with what it still holds, before drawing
  void DestroyNow();
  void DestroyChildren();

  // ---- tree
  Ref<Node> Parent() const { return parent_; }
  const std::vector<Ref<Node>>& Children() const { return children_; }  // changes under your hands: copy it to change the tree
  std::size_t ChildCount() const { return children_.size(); }        // with those that leave at the end of this frame
  Ref<Node> Child(std::size_t index) const;                          // empty beyond the end
  void SetParent(Ref<Node> parent, bool keepWorldPlace = true);      // as the last child; an empty parent: the scene's root
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  // "Panel/OK Button": hidden ones too, the first of that name; "" is the node itself; empty when missing.
  Ref<Node> Find(std::string_view path, std::source_location caller = std::source_location::current()) const;
  Ref<Node> FindDeep(std::string_view name) const;  // anywhere below, parents first
  bool IsBelow(const Node* other) const;            // or the same
  std::string Path() const;                         // from the root, for messages

  // ---- on and off
  bool Active() const { return active_; }          // its own switch
  bool ActiveInScene() const { return live_; }     // and that of all above it
  void SetActive(bool active);

  // ---- components
  template <class T>
  Ref<T> Add() {
    Ref<T> component = new T;
    Attach(component, HooksOf<T>());
    return component;
  }
  Ref<Component> Add(std::string_view className);  // throws when there is no such class
  template <class T>
  Ref<T> Get() const {  // also by base class
    for (const Ref<Component>& c : components_)
      if (c)
        if (T* t = dynamic_cast<T*>(c.get())) return t;
    return nullptr;
  }
  template <class T>
  Ref<T> GetOrAdd() {
    Ref<T> found = Get<T>();
    return found ? found : Add<T>();
  }
  template <class T>
  Ref<T> Find(std::string_view path, std::source_location caller = std::source_location::current()) const {  // of the child
    Ref<Node> child = Find(path, caller);
    return child ? child->Get<T>() : nullptr;
  }
  template <class T>
  Ref<T> GetAbove() const {  // on this node or the nearest above it
    for (const Node* n = this; n; n = n->parent_)
      if (Ref<T> found = n->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  Ref<T> GetBelow() const {  // on this node or the first below it, hidden ones too
    if (Ref<T> found = Get<T>()) return found;
    for (const Ref<Node>& child : children_)
      if (Ref<T> found = child->GetBelow<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<Ref<T>> GetAllBelow() const {
    std::vector<Ref<T>> found;
    CollectBelow(found);
    return found;
  }
  const std::vector<Ref<Component>>& Components() const { return components_; }

  // ---- place and size
  Vec2 Size() const;               // of its rectangle
  void SetSize(Vec2 size);         // whatever its anchors are
  Box Rectangle() const;           // in its own units: around the pivot at (0, 0)
  Vec3 LocalPosition() const;      // from the parent's pivot
  void SetLocalPosition(Vec3 position);
  Vec3 WorldPosition() const;
  void SetWorldPosition(Vec3 position);
  Affine LocalMatrix() const;      // own units to the parent's
  Affine WorldMatrix() const;
  Vec2 ToWorld(Vec2 point) const { return WorldMatrix()(point); }
  Vec2 FromWorld(Vec2 point) const { return WorldMatrix().Inverse()(point); }
  void ResetPlace();               // position 0, no turn, scale 1

  // For walks that know the parent's size and pivot already.
  Vec2 SizeIn(Vec2 parentSize) const { return (anchorMax - anchorMin) * parentSize + size; }
  Affine MatrixIn(Vec2 parentSize, Vec2 parentPivot) const;

 private:
  friend class Component;
  friend class Renderer;
  friend class World;
  Node() = default;
  Vec2 HangPoint(Vec2 parentSize, Vec2 parentPivot) const;  // the point it hangs from, measured from the parent's pivot
  Vec2 ParentSize() const { return parent_ ? parent_->Size() : Vec2{}; }
  Vec2 ParentPivot() const { return parent_ ? parent_->pivot : Vec2{0.5f, 0.5f}; }
  void Attach(Ref<Component> component, std::uint16_t hooks);
  void MustBeInTree(const char* what) const;
  void RefreshLive();
  void LeaveTree();
  template <class T>
  void CollectBelow(std::vector<Ref<T>>& found) const {
    for (const Ref<Component>& c : components_)
      if (c)
        if (T* t = dynamic_cast<T*>(c.get())) found.push_back(t);
    for (const Ref<Node>& child : children_) child->CollectBelow(found);
  }

  Node* parent_ = nullptr;
  std::vector<Ref<Node>> children_;
  std::vector<Ref<Component>> components_;
  bool active_ = true;
  bool live_ = false;
  bool gone_ = false;  // has left the tree for good
};

// For tools that look for slips of the pen: hears of each child that Find misses, which may be as it should.
using MissedChild = void (*)(const Node& parent, std::string_view name, const std::source_location& caller);
extern MissedChild onMissedChild;

}  // namespace engine
