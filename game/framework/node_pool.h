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
  static constexpr int FREE_CAPACITY = 10, TOTAL_CAPACITY = 15;

  explicit SimpleNodePool(Ref<Node> root) : root(std::move(root)) {}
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
    int freeCapacity = FREE_CAPACITY, totalCapacity = TOTAL_CAPACITY;
    std::unordered_set<Node*> allSet;  // in use or free
    std::vector<Ref<Node>> freeStack;
  };
  Ref<Node> Make(const std::string& path, SharePool& pool);
  Ref<Node> root;
  std::unordered_map<std::string, SharePool> sharePoolDict;
  std::unordered_map<Node*, std::string> nameDict;  // kept alive by the pool or by their user until they are released
};

// Copies of templates that lie in the scene, for whoever has no pool of its own.
class ObjectPoolManager : public Manager<ObjectPoolManager> {
 public:
  void CreatePool(const Ref<Node>& templateNode, int size = 0);  // with so many made ahead
  Ref<Node> Spawn(const Ref<Node>& templateNode, const Ref<Node>& parent, Vec3 position = {});  // without a pool: a plain copy
  void Recycle(const Ref<Node>& instance);                       // one that no pool has made is destroyed
  void RecycleAll(const Ref<Node>& templateNode);
  void DestroyPooled(const Ref<Node>& templateNode);
  bool IsSpawned(const Ref<Node>& instance) const { return spawnedObjects.contains(instance.get()); }
  int CountPooled(const Ref<Node>& templateNode) const;
  int CountSpawned(const Ref<Node>& templateNode) const;

 private:
  std::unordered_map<Node*, std::vector<Ref<Node>>> pooledObjects;  // free copies by template
  struct Spawned {
    Ref<Node> instance, templateNode;
  };
  std::unordered_map<Node*, Spawned> spawnedObjects;
};

}  // namespace Vantrel
