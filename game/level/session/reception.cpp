// The desks, where guests wait twice: to get a room, and to pay.

#include "game/level/hotel.h"
#include "game/level/scene/level_window.h"
#include "game/level/session/guide_events.h"
#include "game/level/session/level_session.h"
#include "game/level/walk/queue_points.h"

namespace Vantrel {

constexpr float kBetweenCheckOuts = 0.3f;

void HotelLevelCollection::OnGuestArrivedReception(const Ref<Guest>& guest, GuestServiceState state) {
  bool in = state == GuestServiceState::GoToCheckIn;
  if (in) ChangeRemainGuestCount(-1);
  Guests& own = in ? checksIn_ : checksOut_;
  Guests& line = IsCheckInReception ? reception_ : own;  // in which it stands
  auto& places = HotelQueuePointManager::Instance();
  MapPointQueueType queue = IsCheckInReception ? MapPointQueueType::ReceptionCheckQueue
                            : in               ? MapPointQueueType::CheckInQueue
                                               : MapPointQueueType::CheckOutQueue;
  guest->UseMiniTimer(!line.empty());
  std::size_t place = static_cast<std::size_t>(std::max(places.GetIndexInQueue(queue, guest), 0));
  bool between = place >= 1 && place < line.size() && !places.IsLastPointOfQueue(queue, guest->CurrentPoint);
  line.insert(between ? line.begin() + static_cast<std::ptrdiff_t>(place) : line.end(), guest);
  (&line == &own ? reception_ : own).push_back(guest);
  guest->DoService();  // it waits from now on
}

void HotelLevelCollection::Leave(Guests& line, const Ref<Guest>& guest) {
  std::erase_if(line, [&](const Ref<Guest>& g) { return !g || g == guest; });
}

void HotelLevelCollection::OnGuestLeaveReception(const Ref<Guest>& guest) {
  Ref<HotelMapBaseController> map = TheHotel().map;
  if (map->SelectGuest == guest) {
    map->SelectGuest = nullptr;
    map->HideRoomCanUse();
  }
  for (Guests* line : {&checksIn_, &checksOut_, &reception_}) Leave(*line, guest);
  for (Guests* line : {IsCheckInReception ? &reception_ : &checksIn_, IsCheckInReception ? &reception_ : &checksOut_})
    if (!line->empty()) line->front()->UseMiniTimer(false);
}

eCanWorkReason HotelLevelCollection::CanServe(const Guests& line) {
  return line.empty() ? eCanWorkReason::NoGuest : line[0]->IsMoving ? eCanWorkReason::GuestIsMoveing : eCanWorkReason::OK;
}

static void Greet() {
  Ref<Receptionist> receptionist = TheHotel().receptionist;
  if (!receptionist) return;
  receptionist->ChangeAnimation("talk", false, [who = Weak<Receptionist>(receptionist)] {
    if (Ref<Receptionist> again = who.Lock()) again->ChangeAnimation("idle");
  });
}

void HotelLevelCollection::CheckIn() {
  if (checksIn_.empty() || checksIn_[0]->Status != GuestServiceState::WaitCheckIn) return;
  Ref<Guest> guest = checksIn_[0];
  guest->DoService();  // the player chooses its room
  guest->ChangeAnimation("talk");
  Greet();
  TellGuide(HotelGGEventTypeEnum::Checkin, guest->ID);
}

void HotelLevelCollection::CheckOut() {
  if (untilCheckOut_ > 0) return;
  for (const Ref<Guest>& guest : Guests(checksOut_))
    if (guest->Status == GuestServiceState::WaitCheckOut) {
      untilCheckOut_ = kBetweenCheckOuts;
      Greet();
      return guest->DoService();
    }
}

void HotelLevelCollection::CheckInOrOut() {
  if (reception_.empty()) return;
  Ref<Guest> first = reception_[0];  // who stands first is served first
  auto serve = [&](Guests& line) { std::stable_partition(line.begin(), line.end(), [&](auto& guest) { return guest == first; }); };
  if (first->Status == GuestServiceState::WaitCheckIn) serve(checksIn_), CheckIn();
  else if (first->Status == GuestServiceState::WaitCheckOut) serve(checksOut_), CheckOut();
}

// The type that it was to want, if such a room can be had soon; else one that can, or the next type that is planned.
int HotelLevelCollection::GetRecommendRoomType(int originalRoomType) {
  if (roomTypes_.empty()) return originalRoomType;
  int any = 0;
  bool wanted = false;
  for (const Ref<HotelBaseComponent>& facility : TheHotel().map->HotelComponents) {
    auto* room = dynamic_cast<RoomComponent*>(facility.get());
    if (!room || !room->IsUnlock()) continue;
    const Ref<Guest>& in = room->SomeOne;
    bool soon = room->Status == eRoomStatus::Free || room->Status == eRoomStatus::Dirty ||
                (in && in->Status == GuestServiceState::InRoom && !in->IsRemainServices());
    if (!soon) continue;
    if (!any) any = room->ToolId();
    wanted = wanted || room->ToolId() == originalRoomType;
  }
  bool planned = std::find(roomTypes_.begin(), roomTypes_.end(), originalRoomType) != roomTypes_.end();
  int type = planned && wanted ? originalRoomType : planned && any ? any : roomTypes_[0];
  if (!type) type = originalRoomType;
  if (auto found = std::find(roomTypes_.begin(), roomTypes_.end(), type); found != roomTypes_.end()) roomTypes_.erase(found);
  return type;
}

// ---- lines at facilities

void HotelLevelCollection::OnGuestArrivedSpecialService(int serviceId, const Ref<Guest>& guest) {
  Guests& line = specialLines_[serviceId];
  line.push_back(guest);
  if (line.size() == 1) guest->CallSpecialService(serviceId);
}

void HotelLevelCollection::OnGuestExitSpecialService(int serviceId, const Ref<Guest>& guest) {
  Guests& line = specialLines_[serviceId];
  Ref<Guest> first = line.empty() ? nullptr : line[0];
  Leave(line, guest);
  if (!line.empty() && !(line[0] == first)) Ref(line[0])->CallSpecialService(serviceId);
}

void HotelLevelCollection::OnGuestArrivedSlotQueue(const Ref<Guest>& guest) { wantToPlay_.push_back(guest); }

Ref<Guest> HotelLevelCollection::GetSlotGuest() {
  std::erase_if(wantToPlay_, [](const Ref<Guest>& guest) { return !guest || guest->IsExitHotelState(); });  // sent home meanwhile
  if (wantToPlay_.empty()) return nullptr;
  Ref<Guest> guest = wantToPlay_[0];
  wantToPlay_.erase(wantToPlay_.begin());
  return guest;
}

}  // namespace Vantrel
