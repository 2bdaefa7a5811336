#include "game/lobby/delivery_window.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/delays.h"
#include "game/framework/ui_effects.h"
#include "game/level/hotel.h"
#include "game/lobby/neighbours.h"
#include "game/lobby/upgrade_window.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/effects/effect_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_upgrade_model.h"
#include "game/world/hotel_utils.h"

namespace Vantrel {

COMPONENT(HotelDeliveryController);

constexpr float kCardsComeFrom = 0.35f, kCardsApart = 0.1f, kCardPops = 0.25f;
constexpr std::size_t kFewCards = 2;
constexpr float kNarrower = 225, kVanCloser = 50;

void HotelDeliveryController::PrivateAwake() {
  BindWayOut("Root/OKButton", [this](auto&) { OnClickContinue(); }, false);
  Ref<Node> first = GetItem("Root/MainUI/RightGroup/ScrollView/Viewport/Content/GoodsCell");
  HotelUpgradeModel* upgrades = TheHotel().upgrades.get();
  if (!first || !upgrades) return;
  first->SetActive(false);
  for (int id : upgrades->LstUpgradeOK) {
    if (std::find(shown_.begin(), shown_.end(), id) != shown_.end()) continue;
    shown_.push_back(id);
    HotelUpgradeItem* item = upgrades->GetUpgradeItemByID(id);
    const Config::HotelUpgradeConfig* row = upgrades->GetConfigByID(id);
    if (!item || !row) continue;
    if (!item->IsDelivering()) item->SetPlaydAnim(true);  // else it means the next upgrade, which is on its way already
    Ref<Node> card = first->Clone(first->Parent());
    card->SetActive(true);
    if (Ref<Image> picture = card->Find<Image>("IconImage")) picture->picture = HotelUtils::GetMapSprite(row->Demonstration, 0);
    if (Ref<Label> name = card->Find<Label>("TitleText")) name->SetTerm(row->Name);
    card->scale = {0, 0, 1};
    const float comes = kCardsComeFrom + kCardsApart * static_cast<float>(shown_.size());
    ScaleTo(card, 1, kCardPops)->SetEase(Ease::OutBack)->SetDelay(comes);
    EffectManager::Instance().Arrives(comes + kCardPops);
  }
  if (shown_.size() > kFewCards) return;
  GetItem("Root/Panel")->size.x -= kNarrower;  // a card or two would be lost in a panel for many
  GetItem("Root/Road")->position.x += kVanCloser;
}

void HotelDeliveryController::Show() {
  if (shown_.empty()) return CloseWindowWithinUIMgr(true);
  AudioManager::PlaySound("sfx_ui_Upgrade_Delivery");
  AudioManager::PlaySound("sfx_ui_Upgrade_Delivery_Box");
  TheLobbyNeighbours().continueGuides();
}

void HotelDeliveryController::OnClickContinue() {
  if (std::exchange(isLeft_, true)) return;
  AudioManager::PlaySound("sfx_ui_Common_ClickButton");
  if (Ref<Animator> animator = node->Get<Animator>()) animator->SetEnabled(false);
  SetTakesTaps(node, false);
  TweenClose(GetItem("Root"), [this] { AfterClose(); });
}

void HotelDeliveryController::AfterClose() {
  if (HotelUpgradeModel* upgrades = TheHotel().upgrades.get())
    for (int id : shown_) {
      auto one = std::find(upgrades->LstUpgradeOK.begin(), upgrades->LstUpgradeOK.end(), id);
      if (one != upgrades->LstUpgradeOK.end()) upgrades->LstUpgradeOK.erase(one);
    }
  CloseWindowWithinUIMgr(true);
  if (!UIManager::Instance().Find<HotelUpgradeController>()) return ShowWhatHasCome();
  UIManager::Instance().Open<HotelUpgradeController>();  // it was hidden for this one
  TheLobbyNeighbours().continueGuides();
}

}  // namespace Vantrel
