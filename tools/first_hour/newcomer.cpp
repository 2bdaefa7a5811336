#include "tools/first_hour/newcomer.h"

#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/guide/follow.h"
#include "game/level/hotel.h"
#include "game/level/hud/chance_window.h"
#include "game/level/hud/fail_window.h"
#include "game/level/hud/objective_window.h"
#include "game/level/hud/result_window.h"
#include "game/level/session/level_session.h"
#include "game/lobby/delivery_window.h"
#include "game/lobby/main_ui.h"
#include "game/lobby/map_select.h"
#include "game/lobby/upgrade_window.h"
#include "game/session/client_mgr.h"
#include "game/ui/rewards/claim_reward.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_upgrade_model.h"

namespace Vantrel {

constexpr float kStep = 1 / 30.0f, kThinks = 0.8f, kSeesLevelAt = 25;

static void Pass(float seconds) {
  for (; seconds > 0; seconds -= kStep) World::Get().Frame(kStep);
}

// What guides say, which tells their steps apart.
static std::string Speech() {
  for (const Ref<HotelGuideNpcSay>& speaker : UIRoot::Instance().node->GetAllBelow<HotelGuideNpcSay>())
    if (speaker->node->ActiveInScene()) return speaker->node->Find<Label>("TextGroup/Text")->text;
  return "guide";
}

void Newcomer::See(const std::string& what) {
  if (what == sees_) return;
  sees_ = what;
  same_ = 0;
  looks(what);
}

void Newcomer::Play() {
  same_ += kThinks;
  const bool inLevel = ClientMgr::Instance().IsInTheGame && TheHotel().level && TheHotel().level->IsStart;
  if (!inLevel) player_ = nullptr;
  if (Ref<HotelGuideMask> veil = ShownVeil()) {
    Pass(kThinks);
    if (!ShownVeil()) return;
    See(Speech());
    FollowGuide();
    idle_ = 0;
  } else if (inLevel && !TheHotel().level->IsPause) {
    PlayLevel(kThinks);
    idle_ = 0;
  } else {
    Pass(kThinks);
    const bool taps = !ShownVeil() && !UIRoot::Instance().mUILoading->Active() && (TapWindow() || TapMainScreen());
    idle_ = taps ? 0 : idle_ + kThinks;
  }
}

void Newcomer::PlayLevel(float seconds) {
  if (!player_) {
    player_ = std::make_unique<Player>(*SkillNamed("average"));
    inLevel_ = 0;
  }
  for (float passed = 0; passed < seconds && TheHotel().level->IsStart && !ShownVeil(); passed += kStep) {
    player_->Play(kStep);
    World::Get().Frame(kStep);
  }
  inLevel_ += seconds;
  if (inLevel_ > kSeesLevelAt) See(Cat("level_", ClientMgr::Instance().CurLevel()));
}

static HotelUpgradeItem* Recommended() { return TheHotel().upgrades->GetUpgradeItemByID(TheHotel().upgrades->GetRecommendID()); }
static bool CanBuy() { return Recommended() && Recommended()->CanUpgrade(); }

bool Newcomer::TapWindow() {
  UIManager& windows = UIManager::Instance();
  auto press = [&](const char* what, const Ref<Node>& button) {
    if (!button || !button->ActiveInScene()) return false;
    See(what);
    Tap(button);
    return true;
  };
  auto shown = [&](auto window) { return window && window->node->ActiveInScene(); };
  for (auto [path, stays] : {std::pair{"HotelUI/Notice", "Root/BGGroup/CloseButton"}, {"HotelUI/LevelPause", "LevelPause/ContinueButton"}})
    if (auto asks = windows.GetUIWindow<UIWindowController>(path); shown(asks)) return press("stays", asks->GetItem(stays));
  if (auto chest = windows.Find<ClaimRewardController>(); shown(chest)) {
    if (chest->CanClose()) See("chest"), TapAt(ScreenSize() * 0.5f);
    return true;
  }
  if (auto delivery = windows.Find<HotelDeliveryController>(); shown(delivery)) return press("delivery", delivery->BtnContinue());
  if (auto upgrades = windows.Find<HotelUpgradeController>(); shown(upgrades)) {
    if (!CanBuy()) return press("upgrades_left", upgrades->GetItem("HotelUpgrade/HotelUpgrade/CloseButton"));
    upgrades->SelectItem(Recommended()->Id());
    return press("upgrades", upgrades->BtnUpgrade());
  }
  if (auto goal = windows.Find<HotelLevelObjectiveController>(); shown(goal)) return press("goal", goal->PlayBtnTrans);
  if (auto chance = windows.Find<LevelChanceController>(); shown(chance)) return press("chance", chance->GetItem("Root/ConfirmButton"));
  if (auto lost = windows.Find<HotelLevelFaildController>(); shown(lost)) {
    const Ref<Node> upgrade = lost->GetItem("LevelFailed/ButtonGroup/ContinueButton");
    return press("lost", CanBuy() && upgrade->ActiveInScene() ? upgrade : lost->GetItem("LevelFailed/ButtonGroup/RetryButton"));
  }
  if (auto won = windows.Find<HotelLevelResultController>(); shown(won)) return press("won", won->GetItem("LevelResult/ButtonGroup/ContinueButton"));
  if (auto maps = windows.Find<MapSelectController>(); shown(maps)) {
    See("map");
    maps->OnClickClose();
    return true;
  }
  return false;
}

bool Newcomer::TapMainScreen() {
  auto screen = UIManager::Instance().Find<MainUIController>();
  if (!screen || !screen->node->ActiveInScene() || screen->node->layer == "OutUI") return false;
  See(Cat("main_", ClientMgr::Instance().CurLevel()));
  const Ref<Node> upgrades = screen->GetItem("LeftBottomGroup/Upgrade");
  Tap(upgrades->ActiveInScene() && CanBuy() ? upgrades : screen->GetItem("LevelButton"));
  return true;
}

}  // namespace Vantrel
