// Registers the hooks through which a running level opens its windows and uses its HUD.
#include "game/level/hotel.h"
#include "game/level/hud/fail_notice.h"
#include "game/level/hud/fail_window.h"
#include "game/level/hud/game_ui.h"
#include "game/level/hud/goal_banner.h"
#include "game/level/hud/result_window.h"
#include "game/level/session/view_hooks.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

static void CloseHud() {
  UIManager::Instance().Close<HotelGameUIController>(kDestroy);
  TheHotel().hud = nullptr;
}
static void OpenHud() {
  CloseHud();
  TheHotel().hud = UIManager::Instance().Open<HotelGameUIController>();
  if (TheHotel().hud) TheHotel().hud->node->SetActive(false);  // the goal banner shows it
}

// Makes a hook from a function of the HUD. The hook does nothing while the HUD is closed.
template <class F>
static auto WithHud(F call) {
  return [call](auto&&... arguments) {
    if (const Ref<HotelGameUIController> hud = TheHotel().hud) call(*hud, arguments...);
  };
}

static Vec2 HandButtonPosition(HandType hand) {
  const Ref<HotelGameUIController> hud = TheHotel().hud;
  if (!hud) return {};
  const Ref<Node> button = hand == HandType::LeftHand ? hud->LeftHandBtn : hud->RightHandBtn;
  return button ? Vec2(button->WorldPosition()) : Vec2();
}
static Vec2 ClearStepsButtonPosition() {
  const Ref<HotelGameUIController> hud = TheHotel().hud;
  return hud && hud->ClearStepBtn ? Vec2(hud->ClearStepBtn->WorldPosition()) : Vec2();
}

static Registrations RegisterHooks() {
  LevelViewHooks& hooks = TheLevelViewHooks();
  Registrations registrations;
  registrations += hooks.openHud.Register(OpenHud);
  registrations += hooks.closeHud.Register(CloseHud);
  registrations +=
      hooks.showGoal.Register([](auto& play) { UIManager::Instance().Open<HotelLevelObjectiveShortController>(play); });
  // `number` is the level's number in its hotel.
  registrations += hooks.showWon.Register([](int number) { UIManager::Instance().Open<HotelLevelResultController>(number); });
  registrations += hooks.showLost.Register([] { UIManager::Instance().Open<HotelLevelFailedController>(); });
  registrations += hooks.offerChance.Register([] { UIManager::Instance().Open<LevelFailShortController>(); });
  registrations += hooks.ignoreTaps.Register(WithHud([](auto& hud) { hud.ShowMask(); }));
  registrations += hooks.cheer.Register(WithHud([](auto& hud) { hud.Cheer(); }));
  registrations += hooks.showLoveBar.Register(WithHud([](auto& hud) { hud.ShowLoveProgressbar(); }));
  registrations += hooks.shakeFullHands.Register(WithHud([](auto& hud) { hud.ShowFullHands(); }));
  registrations += hooks.flyToGoal.Register(WithHud([](auto& hud, Vec2 from) { hud.FlyToGoal(from); }));
  registrations += hooks.flyHeart.Register(WithHud([](auto& hud, auto& from, auto& landed) { hud.FlyLovingHeart(from, landed); }));
  registrations += hooks.handButtonPosition.Register(HandButtonPosition);
  registrations += hooks.clearStepsButtonPosition.Register(ClearStepsButtonPosition);
  return registrations;
}
static const Registrations kRegistrations = RegisterHooks();

}  // namespace Vantrel
