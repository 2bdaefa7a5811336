#include "game/home/windows/room_visit.h"

#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "game/framework/event_names.h"
#include "game/home/home_events.h"
#include "game/home/method_injector.h"
#include "game/home/windows/decoration_main.h"
#include "game/sdk/audio/audio_events.h"

namespace Vantrel {

COMPONENT(RoomVisitController);

using Counts = OrderedMap<int, int>;  // by resource

// For all places that are still to be bought, with the dearest furniture in each. Answers what the player has had of it.
static Counts GiveEnough(Room& room) {
  Counts prices, owned;
  for (const auto& [id, node] : room.AllNodesDic()) {
    if (node->NodeStatus() >= RoomNodeStatus::HaveItemPurchased) continue;
    if (node->NodeStatus() < RoomNodeStatus::Own) prices[node->Price().id] += node->Price().count;
    ItemData dearest;
    for (const Ref<RoomItem>& item : node->ItemListWithOutOld())
      if (!item->IsFree() && item->Price()[0].count > dearest.count) dearest = item->Price()[0];
    prices[dearest.id] += dearest.count;
  }
  for (const auto& [id, count] : prices) {
    owned[id] = UserData::Instance->GetRes(id);
    if (owned[id] < count) UserData::Instance->AddRes(id, count - owned[id], ItemChangeReason::Debug);
  }
  return owned;
}

static int Likes(Room& room) {
  int likes = 0;
  for (const Ref<RoomItem>& item : room.GetDisplayedItems()) likes += item->Exp();
  return likes;
}

static void ShowEggs(const Ref<Node>& star) {  // in place of the stars on the boards
  for (const char* part : {"StarOn", "StarOff"}) star->Find<Image>(part)->picture = Picture::Named("icon_egg");
}

void RoomVisitController::Visit(int roomId, std::function<void()> onHome) {
  RoomManager& rooms = *RoomManager::Instance;
  if (!rooms.IsInited()) rooms.Init();
  MethodInjector& hooks = MethodInjector::I();
  Answers visit;
  visit += hooks.InjectExReplaceBoardStarDelegate(ShowEggs);
  visit += hooks.InjectFlyExpTargetDelegate([](const Ref<Node>&) -> Ref<Node> {
    auto visit = UIManager::Instance().Find<RoomVisitController>();
    return visit ? visit->GetItem("Likes/Icon") : nullptr;
  });
  auto showCounters = [](bool shown) {
    if (auto visit = UIManager::Instance().Find<RoomVisitController>()) visit->node->SetActive(shown);
  };
  visit += hooks.InjectExHideUIForCompleteShowDelegate([=] { showCounters(false); });
  visit += hooks.InjectExOnRoomCompleteShowOverDelegate([=](const auto& resumeMusic) {
    showCounters(true);
    resumeMusic();
  });
  rooms.EnterSpecialRoomFromHomeState(roomId, [onHome = std::move(onHome), visit = std::move(visit)](bool entered) {
    if (!entered) return onHome();
    Room& room = *RoomManager::Instance->CurrentInRoom();
    UIManager::Instance().Open<RoomVisitController>(onHome, visit, GiveEnough(room));
    auto begin = [] { Send(EventEnum::OnShowBubbleEvent); };
    if (!room.NeedClean()) return begin();
    RoomManager::Instance->ExecuteClean([begin] { Delay(&UIManager::Instance(), 0.1f, begin); });  // when it counts as clean
  });
}

void RoomVisitController::PrivateAwake() {
  BindWayOut("HomeButton", [this](const Ref<Node>&) {
    auto home = onHome_;
    UIManager::Instance().Close<RoomVisitController>(true);
    home();
  });
}

void RoomVisitController::AddEventListener() {
  AddEvent(EventEnum::ONBuyNodeSuccess, [this](int, int) { ShowCounts(); });
  AddEvent(EventEnum::BuyDecoItemSuccess, [this](int) { ShowCounts(); });
  AddEvent(EventEnum::OnFlyReputationExpAttach, [this] { ShowCounts(); });
  AddEvent(EventEnum::OnDecorBackToMainUIState, [] { Send(EventEnum::OnShowBubbleEvent); });
}

void RoomVisitController::Show(std::function<void()> onHome, Answers visit, Counts owned) {
  onHome_ = std::move(onHome);
  visit_ = std::move(visit);
  owned_ = std::move(owned);
  ShowCounts();
  if (auto window = UIDecorationMainController::I()) window->SetCurrencyTrans(GetItem("Eggs/Icon"));
}

void RoomVisitController::OnCloseWindow(bool) {
  visit_.Clear();
  for (const auto& [id, count] : std::exchange(owned_, {})) UserData::Instance->SetRes(id, count, ItemChangeReason::Debug);
  RoomManager::Instance->ExitRoom();
  UIManager::Instance().Close<UIDecorationMainController>(true);
}

void RoomVisitController::ShowCounts() {
  SetText("Eggs/Text", Format("{0:N0}", UserData::Instance->GetRes(UserData::EasterEgg)));
  if (Room* room = RoomManager::Instance->CurrentInRoom()) SetText("Likes/Text", Cat(Likes(*room)));
  SetText("Coins/Text", Format("{0:N0}", UserData::Instance->GetRes(UserData::Coin)));
}

}  // namespace Vantrel
