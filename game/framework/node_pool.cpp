#include "game/framework/node_pool.h"

#include "engine/scene/template.h"

namespace Vantrel {

void SimpleNodePool::SetCapacity(const std::string& path, int free, int total) {
  SharePool& pool = sharePoolDict[path];
  pool.freeCapacity = free;
  pool.totalCapacity = total;
}

Ref<Node> SimpleNodePool::Make(const std::string& path, SharePool& pool) {
  Ref<Node> node = path.empty() ? nullptr : MakeFromTemplate(path, nullptr);
  if (!node) node = Node::Create("Pooled", nullptr);
  pool.allSet.insert(node.get());
  nameDict[node.get()] = path;
  return node;
}

Ref<Node> SimpleNodePool::Create(const std::string& path) {
  SharePool& pool = sharePoolDict[path];
  if (!pool.freeStack.empty()) {
    Ref<Node> node = pool.freeStack.back();
    pool.freeStack.pop_back();
    if (node) {
      node->SetActive(true);
      return node;
    }
    pool.allSet.erase(node.get());  // destroyed elsewhere
    nameDict.erase(node.get());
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
  if (!node.get()) return true;
  auto known = nameDict.find(node.get());
  if (root && node && known != nameDict.end()) {
    SharePool& pool = sharePoolDict[known->second];
    bool room = static_cast<int>(pool.freeStack.size()) < pool.freeCapacity || static_cast<int>(pool.allSet.size()) < pool.totalCapacity;
    if (!destroy && room) {
      node->SetParent(root);
      node->SetActive(false);
      pool.freeStack.push_back(node);
      return false;
    }
  }
  if (known != nameDict.end()) {
    sharePoolDict[known->second].allSet.erase(node.get());
    nameDict.erase(known);
  }
  node->Destroy();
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

}  // namespace Vantrel
