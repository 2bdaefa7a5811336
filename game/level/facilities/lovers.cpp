#include "game/level/facilities/lovers.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "game/level/guests/guest.h"
#include "game/level/hotel.h"
#include "game/level/hud/game_ui.h"
#include "game/level/scene/level_window.h"
#include "game/level/walk/ground.h"

namespace Vantrel {

COMPONENT(LoverComponent);
COMPONENT(MusicianComponent);

using enum eCanWorkReason;

constexpr float kHeartSeconds = 3, kPhotoSpeed = 3;
constexpr eScenePointType kSeats[] = {eScenePointType::LoverPoint1, eScenePointType::LoverPoint2};

// ---- the table

void LoverComponent::OnInitData(const Ref<Node>& look, const Ref<Node>&) {
  dish_ = look ? look->Find<Image>("Item") : nullptr;
  if (dish_) dish_->node->SetActive(false);
  if (TheHotel().hud) TheHotel().hud->ShowLoveProgressbar();  // it may just have opened
}

void LoverComponent::Reset() {
  lovers_.clear();
  seats_ = {};
  wantsPhoto_ = false;
  HotelBaseComponent::Reset();
}

void LoverComponent::SetGuest(const Ref<Guest>& guest) {
  lovers_.push_back(guest);
  for (std::size_t i = 0; i < seats_.size(); ++i) {
    if (seats_[i]) continue;
    seats_[i] = guest;
    guest->MoveTo(kSeats[i], [this, guest] {
      guest->Status = GuestServiceState::InLoverZone;
      guest->Turn(guest->node->position.x < TheGround().path->GetNodePosById(PointNodeID()).x);
      guest->ChangeAnimation(guest->SpecialTimeline->GuestAction);
    }, true);
    return;
  }
}

Ref<Guest> LoverComponent::Caller() {
  auto found = std::find_if(lovers_.begin(), lovers_.end(),
                            [](auto& guest) { return guest && guest->Status == GuestServiceState::CallLoverZoneService; });
  Ref<Guest> caller = found == lovers_.end() ? nullptr : *found;
  CurNeedItem = caller ? caller->NeedServiceItem : nullptr;
  CurNeedTool = caller ? caller->NeedServiceTool : nullptr;
  return caller;
}

void LoverComponent::OnGuestCallService() {
  Caller();
  wantsPhoto_ = CurNeedTool && CurNeedTool->ServiceType() == SpecialServiceType::Photograph;
  workSeconds_ = wantsPhoto_ ? CurNeedTool->GetTimeCost() : Data().upgradeCfg->TimeCost;
  SetStepImage(Picture::Named(wantsPhoto_ ? "icon_check_01_yellow" : "icon_check_01_green"));
}

eCanWorkReason LoverComponent::CanWork(const Ref<Employee>& worker) {
  if (lovers_.empty()) return NoGuest;
  if (!Caller() || !worker) return NoWork;
  if (IsWorking()) return eCanWorkReason::IsWorking;
  if (CurNeedItem && !worker->GetItem(CurNeedItem->itemCfg->Id)) return NotEnoughMaterial;
  if (CurNeedTool && !wantsPhoto_) return CurNeedTool->ServiceType() == SpecialServiceType::MusicalShow ? InviteMusician : NoWork;
  return OK;
}

void LoverComponent::WorkStart(const Ref<Employee>& worker) {
  HotelBaseComponent::WorkStart(worker);
  if (worker && CurNeedItem) worker->UseItem(CurNeedItem->itemCfg->Id);
}

void LoverComponent::PlayEmployeeWork(const Ref<Employee>& worker) {
  if (Ref<Employee> who = worker ? worker : Worker) who->ChangeAnimation(wantsPhoto_ ? "photo" : "work", true, nullptr, 0, wantsPhoto_ ? kPhotoSpeed : 1);
}

void LoverComponent::WorkDone() {
  if (Ref<Guest> guest = Caller()) guest->DoService();
  if (Caller()) OnGuestCallService();  // the other one waits too
}

void LoverComponent::SetItemOnTable(const Picture& item) {
  if (!dish_) return;
  dish_->picture = item;
  dish_->node->SetActive(true);
}

void LoverComponent::OnDoneService(const Ref<Guest>& served) {
  for (const Ref<Guest>& guest : lovers_) {
    if (!guest) continue;
    guest->ChangeAnimation("sit_happy", false, [guest, served] {
      guest->ChangeAnimation(guest->SpecialTimeline->GuestAction);
      if (guest == served && guest->Status == GuestServiceState::DoneLoverZoneService) guest->Status = GuestServiceState::InLoverZone;
    });
  }
  ShowHearts(true);
  Delay(this, kHeartSeconds, [this] { ShowHearts(false); });
}

void LoverComponent::ShowHearts(bool shown) {
  for (const Ref<Guest>& guest : lovers_)
    if (guest) guest->SetLoverEffect(shown);
  if (!shown && dish_) dish_->node->SetActive(false);  // eaten
}

bool LoverComponent::IsNeedMusicianNow() {
  return Caller() && CurNeedTool && CurNeedTool->ServiceType() == SpecialServiceType::MusicalShow;
}

void LoverComponent::OnCalledMusician() {
  if (IsNeedMusicianNow()) Caller()->DoService();
}

// ---- the musician's platform

void MusicianComponent::Reset() {
  HotelBaseComponent::Reset();
  BringBack();
}

void MusicianComponent::BringBack() {
  if (show_) show_->Kill();
  Ref<Musician> musician = TheHotel().musician;
  if (!musician) return;
  musician->SetVisible(IsUnlock());
  if (!away_) {
    if (musician->CurrentPoint != PointNodeID()) musician->SetPoint(PointNodeID());
    return musician->Idle();
  }
  musician->MoveTo(PointNodeID(), [this, musician] {
    away_ = false;
    musician->Idle();
  });
}

eCanWorkReason MusicianComponent::CheckCanWork(const Ref<Employee>&) { return TheHotel().musician && !away_ ? OK : NoWork; }

static Ref<LoverComponent> WhoWantsMusic() {
  Ref<LoverComponent> table = TheHotel().map->LoverTable;
  return table && table->IsNeedMusicianNow() ? table : nullptr;
}

void MusicianComponent::WorkStart(const Ref<Employee>& worker) {
  HotelBaseComponent::WorkStart(worker);
  if (worker && !WhoWantsMusic()) worker->ShowThink(ThinkType::Busy);  // nobody listens
}

void MusicianComponent::WorkDone() {
  Ref<LoverComponent> table = WhoWantsMusic();
  Ref<Musician> musician = TheHotel().musician;
  if (!table || !musician) return;
  away_ = true;
  table->OnCalledMusician();
  musician->MoveTo(eScenePointType::MusicianPlayPoint, [this, musician] {
    musician->Perform();
    show_ = Delay(this, TimeLast(), [this] { BringBack(); });
  }, true);
}

void MusicianComponent::Pause() {
  HotelBaseComponent::Pause();
  if (show_) show_->Pause();
}
void MusicianComponent::Resume() {
  HotelBaseComponent::Resume();
  if (show_) show_->Play();
}

}  // namespace Vantrel
