#include "game/framework/manager.h"

#include "engine/scene/world.h"

namespace Vantrel {

Component* ManagerPlaces::Find(bool (*isIt)(Component*)) {
  for (const Ref<Node>& place : {World::Get().Root(), World::Get().Kept()})
    for (const Ref<Component>& found : place->GetAllBelow<Component>())
      if (isIt(found.get()) && found->node->ActiveInScene()) return found.get();
  return nullptr;
}

Ref<Node> ManagerPlaces::MakeNode(const std::type_info& manager) {
  return Node::Create(TypeName(manager) + " (Singleton)", World::Get().Kept());
}

}  // namespace Vantrel
