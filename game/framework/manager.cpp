#include "game/framework/manager.h"

#include "engine/scene/world.h"

namespace Vantrel {

Ref<Node> ManagerPlaces::Scene() { return World::Get().Root(); }
Ref<Node> ManagerPlaces::Kept() { return World::Get().Kept(); }

}  // namespace Vantrel
