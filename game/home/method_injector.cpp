#include "game/home/method_injector.h"

#include "game/home/room.h"
#include "game/home/room_manager.h"
#include "game/home/windows/lack_of_star.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

MethodInjector& MethodInjector::I() {
  static MethodInjector injector;
  return injector;
}

bool MethodInjector::DefaultNodeCanAfford(const ItemData& price) { return UserData::Instance->CanAfford(price); }
void MethodInjector::DefaultBuyNodeCost(const ItemData& price) {
  UserData::Instance->ConsumeRes(price, ItemChangeReason::ActivityReward);  // ItemChangeReason has no value for buying places
}
bool MethodInjector::DefaultExNodeCanAfford(std::int64_t nodeId) {
  Room* room = RoomManager::Instance->CurrentInRoom();
  Ref<RoomNode> node = room ? room->FindNode(nodeId) : nullptr;
  return node && UserData::Instance->CanAfford(node->Price());
}

void MethodInjector::DefaultExBuyNodeLackRes(const CloseCall& close, int, const Call&) {
  UIManager::Instance().Open<UILackOfStarController>(close);
}
void MethodInjector::DefaultExCloseLackRes() { UIManager::Instance().Close<UILackOfStarController>(); }

}  // namespace Vantrel
