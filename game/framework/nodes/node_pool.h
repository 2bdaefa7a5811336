// Nodes that are used again instead of being made and destroyed: guests, pop-ups, cells of lists.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/scene/node.h"
#include "game/framework/manager.h"

namespace Vantrel {
using namespace engine;

// Free nodes wait, switched off, below the root. Each template path has a pool of its own; "" gives empty nodes.
class SimpleNodePool {
 public:
  static constexpr int kFreeCapacity = 10, kTotalCapacity = 15;

  explicit SimpleNodePool(Ref<Node> root);
  ~SimpleNodePool();
  void SetCapacity(const std::string& path, int free, int total);
  Ref<Node> Create(const std::string& path = "");
  // Makes nodes ahead until `count` are free; the callback parks each.
  void CreateCache(const std::string& path, const std::function<void(Ref<Node>)>& recycle, int count);
  // Once for each node. True: it was destroyed, because it is unknown here or enough are free.
  bool Release(const Ref<Node>& node, bool destroy = false);
  void Clear(const std::string& path = "");
  void ClearAll();

 private:
  struct SharePool {
    int freeCapacity = kFreeCapacity, totalCapacity = kTotalCapacity;
    std::unordered_set<Node*> allSet;  // in use or free
    std::vector<Ref<Node>> freeStack;
  };
  Ref<Node> Make(const std::string& path, SharePool& pool);
  Ref<Node> root_;
  std::unordered_map<std::string, SharePool> pools_;
  struct Made {
    Weak<Node> node;  // another one may come to lie in its memory
    std::string path;
  };
  void ForgetDestroyed();
  std::unordered_map<Node*, Made> made_;  // all that are in use or free
};

// Copies of templates that lie in the scene, for whoever has no pool of its own.
class ObjectPoolManager : public Manager<ObjectPoolManager> {
 public:
  using Nodes = std::vector<Ref<Node>>;
  void CreatePool(const Ref<Node>& templateNode, int size = 0);  // with so many made ahead
  // Without a pool: a plain copy.
  Ref<Node> Spawn(const Ref<Node>& templateNode, const Ref<Node>& parent = nullptr, Vec3 position = {}, Vec3 rotation = {});
  void Recycle(const Ref<Node>& instance);            // one that no pool has made is destroyed
  void RecycleAll(const Ref<Node>& templateNode);
  void RecycleAll();
  void DestroyPooled(const Ref<Node>& templateNode);  // the free ones
  void DestroyAll(const Ref<Node>& templateNode);
  bool IsSpawned(const Ref<Node>& instance) const;
  Nodes GetPooled(const Ref<Node>& templateNode) const;
  Nodes GetSpawned(const Ref<Node>& templateNode) const;
  int CountPooled(const Ref<Node>& templateNode) const { return static_cast<int>(GetPooled(templateNode).size()); }
  int CountSpawned(const Ref<Node>& templateNode) const { return static_cast<int>(GetSpawned(templateNode).size()); }
  int CountAllPooled() const;

 private:
  struct Pool {
    Ref<Node> templateNode;  // held, so that no other template comes to lie in its memory
    Nodes free;
  };
  std::unordered_map<Node*, Pool> pools_;  // by template
  struct Spawned {
    Weak<Node> instance;  // whoever uses it may destroy it
    Ref<Node> templateNode;
  };
  void ForgetDestroyed();
  std::unordered_map<Node*, Spawned> spawned_;
};

}  // namespace Vantrel
