#include "tools/player/player.h"

#include <algorithm>

#include "engine/scene/world.h"
#include "game/level/hotel.h"
#include "game/level/hud/game_ui.h"
#include "game/level/level_events.h"
#include "game/level/staff/work_queue.h"
#include "game/session/client_mgr.h"
#include "game/world/hotel_unlock_model.h"

namespace Vantrel {

constexpr Skill kSkills[] = {{.name = "good", .notices = 0.4f, .taps = 3, .mistakes = 0.004f, .ahead = 3, .pairs = 0.95f},
                             {.name = "average", .notices = 1.1f, .taps = 1.5f, .mistakes = 0.015f, .ahead = 2, .pairs = 0.5f},
                             {.name = "poor", .notices = 1.8f, .taps = 1.2f, .mistakes = 0.03f, .ahead = 1, .pairs = 0.3f}};
constexpr float kLooksAgain = 0.15f;      // seconds, when there was nothing to do
constexpr float kForgets = 0.5f;          // what nobody has wanted for so long is a new wish when it comes again
constexpr float kWaitsForRightRoom = 9;   // seconds, where it matters
constexpr std::size_t kHands = 2;

const Skill* SkillNamed(std::string_view name) {
  auto found = std::find_if(std::begin(kSkills), std::end(kSkills), [&](const Skill& skill) { return name == skill.name; });
  return found == std::end(kSkills) ? nullptr : found;
}

static const HotelMapBaseController& Map() { return *TheHotel().map; }
static bool HasRule(eFaildConditionType rule) {
  const auto& rules = TheHotel().level->FailConditions;
  return std::find(rules.begin(), rules.end(), rule) != rules.end();
}
static bool IsErrand(const Ref<Employee>& staff, const Ref<HotelBaseComponent>& facility) {
  const WorkContainer& work = *staff->Work;
  auto goesThere = [&](const WorkContainer::WorkRef& errand) { return errand && errand->Target == facility; };
  return std::any_of(work.WorkList().begin(), work.WorkList().end(), goesThere) ||
         (goesThere(work.CurWork()) && work.CurWork()->IsDoing);
}
static int ItemFor(const HotelBaseComponent& facility) { return facility.CurNeedItem ? facility.CurNeedItem->itemCfg->Id : 0; }

Player::Player(const Skill& skill, float day) : skill_(skill), form_(0.7f + 0.9f * day) {}

bool Player::Play(float seconds) {
  now_ += seconds;
  if (!TheHotel().level->IsStart) wanted_ = now_;
  if (now_ < nextTap_ || !TheHotel().level->IsStart) return false;
  bool tapped = Decide();
  Forget();
  nextTap_ = now_ + (tapped ? form_ / skill_.taps * Chance().Float(0.8f, 1.3f) : kLooksAgain);
  return tapped;
}

bool Player::Decide() { return GiveRoom() || SendReceptionist() || SendWaiter(); }

// What is wanted for a while. He looks at everything, so he asks for each wish whenever he decides.
bool Player::HasSeen(const Ref<HotelBaseComponent>& where, int item) {
  Errand errand{where.get(), item};
  looked_[errand] = now_;
  return now_ - since_.emplace(errand, now_).first->second >= skill_.notices * form_;
}

void Player::Forget() {
  std::erase_if(
      looked_, [&](const auto& errand) { return now_ - errand.second > kForgets + 1 / skill_.taps && since_.erase(errand.first); });
}

void Player::Tap(const Ref<HotelBaseComponent>& facility) {
  Ref<HotelBaseComponent> hit = facility;
  if (Chance().Float() < skill_.mistakes) {
    float nearest = 1e9f;
    for (const Ref<HotelBaseComponent>& other : Map().HotelComponents) {
      float away = (Vec2(other->node->WorldPosition()) - Vec2(facility->node->WorldPosition())).Length();
      if (other != facility && other->IsUnlock() && away < nearest) nearest = away, hit = other;
    }
  }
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
  if (!any || (!right && HasRule(eFaildConditionType::UnmathchRoom))) return false;
  wanted_ = now_;
  if (guest != choosesFor_) choosesFor_ = guest, choosesSince_ = now_;
  bool counts = TheHotel().level->CompleteCondition == eConditionType::MatchRoom;
  if (!right && counts && now_ - choosesSince_ < kWaitsForRightRoom) return false;
  Tap(right ? right : any);
  return true;
}

bool Player::SendReceptionist() {
  const Ref<Receptionist>& receptionist = TheHotel().receptionist;
  const HotelLevelCollection& level = *TheHotel().level;
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    if (facility->WorkerType() != EmployeeType::RECEPTIONIST || !facility->IsUnlock() || IsErrand(receptionist, facility)) continue;
    if (facility->CanWork(receptionist) != eCanWorkReason::OK) continue;
    const bool seen = HasSeen(facility);
    if (facility->CType == eHotelComponentType::Reception) {
      bool checksIn =
          level.IsCheckInReception ? level.CanCheckIn() == eCanWorkReason::OK : facility->HungNode() != "ReceptionCheckOut";
      if (checksIn && (Map().SelectGuest || !Map().HasFreeOrDirtyRoom())) continue;
    }
    wanted_ = now_;
    if (!seen) continue;
    Tap(facility);
    return true;
  }
  return false;
}

// ---- the waiter

static bool AnybodyWaits(GuestServiceState state) {
  const auto& guests = TheHotel().level->CurrentGuestList;
  return std::any_of(guests.begin(), guests.end(),
                     [=](const Ref<Guest>& guest) { return guest && guest->Status == state && !guest->IsMoving; });
}

// A clean room counts when none is left for those at the desk.
static float UrgencyOfCleaning() {
  int free = 0;
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents)
    if (auto* room = dynamic_cast<RoomComponent*>(facility.get())) free += room->IsUnlock() && room->IsFree();
  int waiting = TheHotel().level->CheckInQueueCount();
  return free < waiting ? 14.0f : free == 0 ? 6.0f : 0.0f;
}

std::vector<Player::Wish> Player::Wishes() {
  constexpr float kGuest = 8;  // a guest who has just called is as urgent as a room that has been dirty for so long
  std::vector<Wish> wishes;
  const Ref<Waiter>& waiter = TheHotel().waiter;
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    if (!facility->IsUnlock() || facility->WorkerType() != EmployeeType::WAITER || IsErrand(waiter, facility)) continue;
    eCanWorkReason reason = facility->CanWork(waiter);
    bool can = reason == eCanWorkReason::OK;
    float urgency = kGuest;
    Ref<HotelBaseComponent> where = facility;
    switch (facility->CType) {
      case eHotelComponentType::Room: {
        auto& room = static_cast<RoomComponent&>(*facility);
        if (room.Status != eRoomStatus::Help && room.Status != eRoomStatus::Dirty) continue;
        if (room.Status == eRoomStatus::Dirty) urgency = UrgencyOfCleaning();
        break;
      }
      case eHotelComponentType::RestZone:
      case eHotelComponentType::HotSpring:
      case eHotelComponentType::Lover: break;
      case eHotelComponentType::VendingMachine:
        if (reason != eCanWorkReason::NotEnoughMaterial) break;
        for (const Ref<HotelBaseComponent>& supply : Map().HotelComponents)
          if (supply->CType == eHotelComponentType::SupplyMachine) where = supply;
        if (where == facility || IsErrand(waiter, where)) continue;
        can = true;
        break;
      case eHotelComponentType::SupplyMachine:  // before anybody asks
        if (skill_.ahead < 2) continue;
        urgency = 2;
        break;
      case eHotelComponentType::GuestService:
      case eHotelComponentType::Slot: break;
      case eHotelComponentType::Stage: can &= AnybodyWaits(GuestServiceState::ToWatchShow); break;
      case eHotelComponentType::Fountain: can &= AnybodyWaits(GuestServiceState::NeedFountainCooling); break;
      case eHotelComponentType::Musician: can &= Map().LoverTable && Map().LoverTable->IsNeedMusicianNow(); break;
      default: continue;
    }
    int item = where == facility ? ItemFor(*facility) : 0;
    if (!can && (reason != eCanWorkReason::NotEnoughMaterial || !item)) continue;
    wanted_ = now_;
    if (!HasSeen(where, item)) continue;
    wishes.push_back({where, item, urgency + now_ - since_[{where.get(), item}]});
  }
  std::stable_sort(wishes.begin(), wishes.end(), [](const Wish& a, const Wish& b) { return a.urgency > b.urgency; });
  return wishes;
}

// What he carries when he has done all that he was told.
std::vector<int> Player::HandsAfterErrands() const {
  const Waiter& waiter = *TheHotel().waiter;
  std::vector<int> hands;
  for (const HotelItem& item : {waiter.LeftWorkGoods, waiter.RightWorkGoods})
    if (item) hands.push_back(item->itemCfg->Id);
  for (const WorkContainer::WorkRef& errand : waiter.Work->WorkList()) {
    const Ref<HotelBaseComponent>& target = errand->Target;
    if (!target) continue;
    if (!target->Output().empty()) {
      if (hands.size() < kHands) hands.push_back(target->Output()[0]->itemCfg->Id);
      continue;
    }
    target->CanWork(TheHotel().waiter);  // says what it wants
    if (auto held = std::find(hands.begin(), hands.end(), ItemFor(*target)); held != hands.end()) hands.erase(held);
  }
  return hands;
}

Ref<HotelBaseComponent> Player::SourceOf(int item) const {
  const auto& errands = TheHotel().waiter->Work->WorkList();
  for (const Ref<HotelBaseComponent>& facility : Map().HotelComponents) {
    if (facility->CType != eHotelComponentType::Tool || !facility->IsUnlock()) continue;
    auto taken = std::count_if(errands.begin(), errands.end(), [&](auto& errand) { return errand->Target == facility; });
    for (const HotelItem& made : facility->Output())
      if (made->itemCfg->Id == item && (!facility->Slots() || facility->Count() > taken)) return facility;
  }
  return nullptr;
}

bool Player::SendWaiter() {
  const auto& errands = TheHotel().waiter->Work->WorkList();
  std::vector<Wish> wishes = Wishes();
  if (errands.size() >= skill_.ahead) return false;
  std::vector<int> hands = HandsAfterErrands(), left = hands;
  const Wish* bring = nullptr;
  Ref<HotelBaseComponent> source;
  for (const Wish& wish : wishes) {
    auto held = std::find(left.begin(), left.end(), wish.item);
    if (!wish.item || held != left.end()) {
      if (held != left.end()) left.erase(held);
      if (!bring) bring = &wish;
    } else if (!source) {
      source = SourceOf(wish.item);
    }
  }
  bool fetches = source && hands.size() < kHands && (!bring || (bring->item && Chance().Float() < skill_.pairs));
  if (fetches || bring) return Tap(fetches ? source : bring->where), true;
  if (wishes.empty() || hands.size() < kHands || !errands.empty() || HasRule(eFaildConditionType::Drop)) return false;
  TheHotel().hud->OnClickLeftHandBtn();  // both are full of what nobody wants
  return true;
}

GameEnd PlayToTheEnd(const Skill& skill) {
  constexpr float kStep = 1 / 30.0f, kLongest = 1200;  // seconds
  GameEnd end;
  bool isOver = false;
  EventListeners events;
  events.Add(EventEnum::HotelLevelSuccess, [&](auto&) { isOver = end.hasWon = true; });
  events.Add(EventEnum::HotelLevelFail, [&](auto&) { isOver = true; });
  TheHotel().level->Start({});
  TheHotel().level->GiveUpChance = true;
  Player player(skill);
  for (; !isOver && end.seconds < kLongest; end.seconds += kStep) {
    player.Play(kStep);
    World::Get().Frame(kStep);
  }
  return end;
}

}  // namespace Vantrel
