#include "game/ui/fashion_skeleton_manager.h"

#include <algorithm>

#include "engine/scene/template.h"

namespace Vantrel {

int FashionSkeletonManager::CreateTask(std::string skeletonFile, Made cb) {
  tasks.push_back({++id, std::move(skeletonFile), std::move(cb)});
  return id;
}

void FashionSkeletonManager::RemoveTask(int taskId) {
  auto found = std::find_if(tasks.begin(), tasks.end(), [&](auto& task) { return task.Id == taskId; });
  if (found != tasks.end()) tasks.erase(found);
}

void FashionSkeletonManager::Release() { tasks.clear(); }

void FashionSkeletonManager::OnFrame(float) {
  if (tasks.empty()) return;
  FashionSkeletonTask task = std::move(tasks.front());
  tasks.erase(tasks.begin());
  task.CallBack(Create(task.FileName));
}

Ref<SkeletonController> FashionSkeletonManager::Create(const std::string& skeletonFile) {
  Ref<Node> source = LoadTemplate("Character/" + skeletonFile);
  if (!source) return nullptr;
  // The template itself: what belongs to a level, such as thoughts, is off in all later copies too.
  for (const Ref<Node>& child : source->Children()) child->SetActive(child->name == "Root" || child->name == "vfx_effects");
  Ref<Node> root = source->Clone(nullptr)->Find("Root");
  return root ? root->GetOrAdd<SkeletonController>() : nullptr;
}

}  // namespace Vantrel
