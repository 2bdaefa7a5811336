#include "tools/play/player.h"

#include <algorithm>

#include "engine/base/random.h"
#include "game/level/hotel.h"
#include "game/level/hud/game_ui.h"
#include "game/level/session/level_session.h"
#include "game/level/staff/work_queue.h"

namespace Vantrel {

constexpr Skill kSkills[] = {{"good", 0.35f, 0.01f, 4, true}, {"average", 0.7f, 0.04f, 3, true}, {"poor", 1.3f, 0.1f, 1, false}};

const Skill* SkillNamed(std::string_view name) {
  auto found = std::find_if(std::begin(kSkills), std::end(kSkills), [&](const Skill& skill) { return name == skill.name; });
  return found == std::end(kSkills) ? nullptr : found;
}

static const HotelMapBaseController& Map() { return *TheHotel().map; }

static bool IsErrand(const Ref<Employee>& staff, const Ref<HotelBaseComponent>& facility) {
  const WorkContainer& work = *staff->Work;
  auto goesThere = [&](const WorkContainer::WorkRef& errand) { return errand && errand->Target == facility; };
  return std::any_of(work.WorkList().begin(), work.WorkList().end(), goesThere) ||
         (goesThere(work.CurWork()) && work.CurWork()->IsDoing);
}

void Player::Play(float seconds) {
  if ((wait_ -= seconds) > 0 || !TheHotel().level->IsStart) return;
  wait_ = skill_.looks * Chance().Float(0.7f, 1.3f);
  Decide();
}

void Player::Decide() {
  const Waiter& waiter = *TheHotel().waiter;
  if (waiter.Work->WorkList().empty() && (!waiter.Work->CurWork() || !waiter.Work->CurWork()->IsDoing)) {
    hands_.clear();
    for (const HotelItem& item : {waiter.LeftWorkGoods, waiter.RightWorkGoods})
      if (item) hands_.push_back(item->itemCfg->Id);
  }
  if (GiveRoom() || ServeDesk() || WorkAlone()) return;
  if (waiter.Work->WorkList().size() < skill_.ahead) Carry();
}

void Player::Tap(const Ref<HotelBaseComponent>& facility) {
  Ref<HotelBaseComponent> hit = facility;
  if (Chance().Float() < skill_.mistakes) hit = Map().HotelComponents[static_cast<std::size_t>(Chance().Int(0, static_cast<int>(Map().HotelComponents.size())))];
  TheHotel().map->TapOn(hit);
}

// ---- the desk

bool Player::GiveRoom() {
  Ref<Guest> guest = Map().SelectGuest;
  if (!guest || !guest->TimelineInfo) return false;
  Ref<HotelBaseComponent> any, right;
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    auto* room = dynamic_cast<RoomComponent*>(facility.get());
    if (!room || !room->IsFree() || !room->IsUnlock()) continue;
    any = facility;
    if (room->ToolId() == guest->TimelineInfo->RoomType) right = facility;
  }
  if (!any) return false;
  Tap(right ? right : any);
  return true;
}

bool Player::ServeDesk() {
  const Ref<Receptionist>& receptionist = TheHotel().receptionist;
  bool room = Map().HasFreeOrDirtyRoom();
  for (const Ref<HotelBaseComponent>& desk : Map().HotelComponents) {
    if (desk->CType != eHotelComponentType::Reception || IsErrand(receptionist, desk)) continue;
    if (desk->CanWork(receptionist) != eCanWorkReason::OK) continue;
    bool checksIn = TheHotel().level->IsCheckInReception ? TheHotel().level->CanCheckIn() == eCanWorkReason::OK : desk->HungNode() != "ReceptionCheckOut";
    if (checksIn && (Map().SelectGuest || !room)) continue;
    Tap(desk);
    return true;
  }
  return false;
}

// ---- what needs only somebody's hands

bool Player::WorkAlone() {
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    switch (facility->CType) {
      case eHotelComponentType::GuestService:
      case eHotelComponentType::Slot:
      case eHotelComponentType::Stage:
      case eHotelComponentType::Fountain:
      case eHotelComponentType::Musician:
      case eHotelComponentType::SupplyMachine:
      case eHotelComponentType::Lover: break;
      default: continue;
    }
    Ref<Employee> staff = facility->WorkerType() == EmployeeType::RECEPTIONIST ? Ref<Employee>(TheHotel().receptionist) : Ref<Employee>(TheHotel().waiter);
    if (IsErrand(staff, facility)) continue;
    eCanWorkReason reason = facility->CanWork(staff);
    bool music = facility->CType == eHotelComponentType::Musician;
    if (reason != eCanWorkReason::OK || (music && !(Map().LoverTable && Map().LoverTable->IsNeedMusicianNow()))) continue;
    Tap(facility);
    return true;
  }
  return false;
}

// ---- what has to be brought

std::vector<Player::Wish> Player::Wishes() const {
  std::vector<Wish> wishes;
  Ref<Waiter> waiter = TheHotel().waiter;
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    bool wants = facility->CType == eHotelComponentType::Room || facility->CType == eHotelComponentType::RestZone ||
                 facility->CType == eHotelComponentType::HotSpring || facility->CType == eHotelComponentType::Lover ||
                 facility->CType == eHotelComponentType::VendingMachine;
    if (!wants || !facility->IsUnlock() || IsErrand(waiter, facility)) continue;
    auto* room = dynamic_cast<RoomComponent*>(facility.get());
    if (room && room->Status != eRoomStatus::Help && room->Status != eRoomStatus::Dirty) continue;
    eCanWorkReason reason = facility->CanWork(waiter);
    if (reason != eCanWorkReason::OK && reason != eCanWorkReason::NotEnoughMaterial) continue;
    bool guestWaits = !room || room->Status == eRoomStatus::Help;
    int item = facility->CurNeedItem ? facility->CurNeedItem->itemCfg->Id : 0;
    wishes.push_back({facility, item, guestWaits ? 2.0f : TheHotel().level->CheckInQueueCount() > 0 ? 1.5f : 1.0f});
  }
  std::stable_sort(wishes.begin(), wishes.end(), [](const Wish& a, const Wish& b) { return a.urgency > b.urgency; });
  return wishes;
}

Ref<HotelBaseComponent> Player::SourceOf(int item) const {
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents)
    if (facility->CType == eHotelComponentType::Tool && facility->IsUnlock())
      for (const HotelItem& made : facility->Output())
        if (made->itemCfg->Id == item) return facility;
  return nullptr;
}

bool Player::Carry() {
  std::vector<Wish> wishes = Wishes();
  std::vector<int> left = hands_;
  const Wish *fetch = nullptr, *bring = nullptr;
  for (const Wish& wish : wishes) {
    auto held = std::find(left.begin(), left.end(), wish.item);
    if (!wish.item || held != left.end()) {
      if (held != left.end()) left.erase(held);
      if (!bring) bring = &wish;
    } else if (!fetch) {
      fetch = &wish;
    }
  }
  bool free = hands_.size() < 2;
  if (fetch && free && (!bring || (skill_.pairs && bring->urgency <= fetch->urgency))) {
    Ref<HotelBaseComponent> source = SourceOf(fetch->item);
    if (!source) return false;
    Tap(source);
    hands_.push_back(fetch->item);
    return true;
  }
  if (bring) {
    Tap(bring->where);
    if (auto held = std::find(hands_.begin(), hands_.end(), bring->item); held != hands_.end()) hands_.erase(held);
    return true;
  }
  if (!fetch || free || TheHotel().waiter->Work->WorkList().size()) return false;
  TheHotel().hud->OnClickLeftHandBtn();  // both are full of what nobody wants
  return true;
}

}  // namespace Vantrel
