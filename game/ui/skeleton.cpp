#include "game/ui/skeleton.h"

#include "engine/base/log.h"

namespace Vantrel::Framework {

Skeleton::Skeleton(std::span<const Ref<Node>> transforms) {
  for (const Ref<Node>& bone : transforms)
    if (!_bones.emplace(bone->name, bone).second)
      LogError("Skeleton Add Bone, a bone has already been collected with same name : ", bone->name);
}

Ref<Node> Skeleton::GetBone(std::string_view name) const {
  auto found = _bones.find(name);
  return found == _bones.end() ? nullptr : found->second;
}

}  // namespace Vantrel::Framework
