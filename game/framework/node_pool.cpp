#include "game/framework/node_pool.h"

#include "engine/scene/template.h"

namespace Vantrel {

void SimpleNodePool::SetCapacity(const std::string& path, int free, int total) {
  SharePool& pool = sharePoolDict[path];
  pool.freeCapacity = free;
  pool.totalCapacity = total;
}

// Its users may destroy a node in place of giving it back.
void SimpleNodePool::ForgetDestroyed() {
  std::erase_if(nameDict, [this](const auto& entry) {
    if (entry.second.node) return false;
    sharePoolDict[entry.second.path].allSet.erase(entry.first);
    return true;
  });
}

Ref<Node> SimpleNodePool::Make(const std::string& path, SharePool& pool) {
  ForgetDestroyed();
  Ref<Node> node = path.empty() ? nullptr : MakeFromTemplate(path, nullptr);
  if (!node) node = Node::Create("Pooled", nullptr);
  pool.allSet.insert(node.get());
  nameDict[node.get()] = {node, path};
  return node;
}

Ref<Node> SimpleNodePool::Create(const std::string& path) {
  SharePool& pool = sharePoolDict[path];
  while (!pool.freeStack.empty()) {
    Ref<Node> node = pool.freeStack.back();
    pool.freeStack.pop_back();
    if (!node) continue;  // destroyed elsewhere
    node->SetActive(true);
    return node;
  }
  return Make(path, pool);
}

void SimpleNodePool::CreateCache(const std::string& path, const std::function<void(Ref<Node>)>& recycle, int count) {
  SharePool& pool = sharePoolDict[path];
  for (int missing = count - static_cast<int>(pool.freeStack.size()); missing > 0; --missing) {
    Ref<Node> node = Make(path, pool);
    if (recycle) recycle(node);
    pool.freeStack.push_back(node);
  }
}

bool SimpleNodePool::Release(const Ref<Node>& node, bool destroy) {
  auto made = nameDict.find(node.get());
  if (made != nameDict.end() && made->second.node) {
    SharePool& pool = sharePoolDict[made->second.path];
    bool room =
        static_cast<int>(pool.freeStack.size()) < pool.freeCapacity || static_cast<int>(pool.allSet.size()) < pool.totalCapacity;
    if (room && !destroy && root) {
      node->SetParent(root);
      node->SetActive(false);
      pool.freeStack.push_back(node);
      return false;
    }
    pool.allSet.erase(node.get());
    nameDict.erase(made);
  }
  if (node) node->Destroy();
  return true;
}

void SimpleNodePool::Clear(const std::string& path) {
  auto found = sharePoolDict.find(path);
  if (found == sharePoolDict.end()) return;
  for (const Ref<Node>& node : found->second.freeStack)
    if (node) node->Destroy();
  for (Node* node : found->second.allSet) nameDict.erase(node);
  sharePoolDict.erase(found);
}

void SimpleNodePool::ClearAll() {
  while (!sharePoolDict.empty()) Clear(std::string(sharePoolDict.begin()->first));
}

// ---- by template node

void ObjectPoolManager::CreatePool(const Ref<Node>& templateNode, int size) {
  if (!templateNode || pooledObjects.contains(templateNode.get())) return;
  Pool& pool = pooledObjects[templateNode.get()];
  pool.templateNode = templateNode;
  for (int i = 0; i < size; ++i) {
    Ref<Node> copy = templateNode->CloneLoose();
    copy->SetActive(false);
    copy->SetParent(node, false);
    pool.free.push_back(copy);
  }
}

Ref<Node> ObjectPoolManager::Spawn(const Ref<Node>& templateNode, const Ref<Node>& parent, Vec3 position, Vec3 rotation) {
  Ref<Node> instance;
  if (auto pool = pooledObjects.find(templateNode.get()); pool != pooledObjects.end()) {
    Nodes& free = pool->second.free;
    while (!instance && !free.empty()) {  // some may have been destroyed
      instance = free.front();
      free.erase(free.begin());
    }
    if (instance) {
      instance->SetParent(parent, false);
      instance->scale = {1, 1, 1};
      instance->SetActive(true);
    } else {
      instance = templateNode->Clone(parent);
      ForgetDestroyed();
    }
    spawnedObjects[instance.get()] = {instance, templateNode};
  } else {
    instance = templateNode->Clone(parent);
  }
  instance->SetLocalPosition(position);
  instance->rotation = rotation;
  return instance;
}

void ObjectPoolManager::Recycle(const Ref<Node>& instance) {
  if (!IsSpawned(instance)) return instance->Destroy();
  auto known = spawnedObjects.extract(instance.get());
  pooledObjects.at(known.mapped().templateNode.get()).free.push_back(instance);
  instance->SetParent(node);
  instance->SetActive(false);
}

void ObjectPoolManager::RecycleAll(const Ref<Node>& templateNode) {
  for (const Ref<Node>& instance : GetSpawned(templateNode)) Recycle(instance);
}

void ObjectPoolManager::RecycleAll() {
  ForgetDestroyed();
  while (!spawnedObjects.empty()) Recycle(spawnedObjects.begin()->second.instance.Lock());
}

bool ObjectPoolManager::IsSpawned(const Ref<Node>& instance) const {
  auto known = spawnedObjects.find(instance.get());
  return known != spawnedObjects.end() && known->second.instance;
}
void ObjectPoolManager::ForgetDestroyed() {
  std::erase_if(spawnedObjects, [](const auto& entry) { return !entry.second.instance; });
}

void ObjectPoolManager::DestroyPooled(const Ref<Node>& templateNode) {
  if (auto pool = pooledObjects.find(templateNode.get()); pool != pooledObjects.end())
    for (const Ref<Node>& instance : std::exchange(pool->second.free, {})) instance->Destroy();
}

void ObjectPoolManager::DestroyAll(const Ref<Node>& templateNode) {
  RecycleAll(templateNode);
  DestroyPooled(templateNode);
}

ObjectPoolManager::Nodes ObjectPoolManager::GetPooled(const Ref<Node>& templateNode) const {
  auto pool = pooledObjects.find(templateNode.get());
  return pool == pooledObjects.end() ? Nodes() : pool->second.free;
}

ObjectPoolManager::Nodes ObjectPoolManager::GetSpawned(const Ref<Node>& templateNode) const {
  Nodes instances;
  for (auto& [key, spawned] : spawnedObjects)
    if (spawned.templateNode == templateNode && spawned.instance) instances.push_back(spawned.instance.Lock());
  return instances;
}

int ObjectPoolManager::CountAllPooled() const {
  std::size_t count = 0;
  for (auto& [key, pool] : pooledObjects) count += pool.free.size();
  return static_cast<int>(count);
}

}  // namespace Vantrel
