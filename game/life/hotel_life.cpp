#include "game/life/hotel_life.h"

#include <algorithm>

#include "engine/animation/effect.h"
#include "engine/animation/skeleton.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/graphics/canvas.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen_canvas.h"
#include "engine/ui/slider.h"
#include "game/framework/screen_shape.h"
#include "game/framework/time_text.h"
#include "game/level/walk/queue_points.h"
#include "game/life/map_view.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/windows/ui_manager.h"

namespace Vantrel {

using enum eScenePointType;
using Queue = MapPointQueueType;

static constexpr const char* kMap = "UI/HotelMaps/Map11/Map11";
static constexpr float kDay = 180;  // seconds
static constexpr int kGoal = 650;   // coins a day

static HotelQueuePointManager& Lines() { return HotelQueuePointManager::Instance(); }

static void ShowLook(const Ref<Node>& facility, int level) {
  if (!facility) return;
  for (const Ref<Node>& look : facility->Children())
    if (look->name.starts_with("Level")) look->SetActive(look->name == Cat("Level", level));
}

// ---- a guest

Routine<> Visitor::Stay() {
  co_await WaitInLine(Queue::CheckInQueue);
  Status = GuestServiceState::WaitCheckIn;  // the receptionist sees to it
  Loop("talk");
  co_await Until([this] { return Status == GuestServiceState::DoneCheckIn; });
  Lines().RemoveGuestFromQueue(Queue::CheckInQueue, this);
  for (const char* luggage : {"item_handL", "back", "floor"}) body->skeletonGraphic->SetSlot(luggage, "none");
  co_await Sleep();
  if (Chance().Float() < 0.6f) co_await Rest();
  co_await WaitInLine(Queue::CheckOutQueue);
  Status = GuestServiceState::WaitCheckOut;
  Loop("talk");
  co_await Until([this] { return Status == GuestServiceState::DoneCheckOut; });
  co_await Act("happy");
  Lines().RemoveGuestFromQueue(Queue::CheckOutQueue, this);
  Status = GuestServiceState::WaitTaxi;
  if (Chance().Float() < 0.5f) {
    co_await WaitInLine(Queue::GuestWaitTaxiQueue);
    hotel->StartRoutine(hotel->DriveTaxi(this));
    co_return;
  }
  co_await Go(hotel->keyPoints_.At(GuestExit));
  node->Destroy();
}

Routine<> Visitor::WaitInLine(Queue line) {
  QueuePointInfo* place = Lines().GetUseablePointFromQueueTail(line);
  Lines().SetGuestInQueue(line, place->PointId, this);
  co_await Go(place->PointId);
  Turn(Lines().IsNeedTurn(line, CurrentPoint));
  co_await Until([this, line] { return Lines().GetIndexInQueue(line, this) == 0 && Arrived(); });
}

Routine<> Visitor::Sleep() {
  HotelLife::Place& room = *hotel->FreeRoom();
  room.taken = true;
  co_await Go(room.point);
  co_await Go(hotel->InsideOf(room));
  body->node->SetActive(false);
  hotel->Mark(room, "DoorClosed", true);
  AudioManager::PlaySound("sfx_Level_DoorClose");
  co_await Seconds(Chance().Float(4, 9));
  if (Chance().Float() < 0.7f) co_await Order(hotel->path_->GetNodePosById(hotel->InsideOf(room)) + Vec2{0, 150});
  co_await Seconds(Chance().Float(3, 6));
  hotel->Mark(room, "DoorClosed", false);
  body->node->SetActive(true);
  co_await Go(room.point);
  room.dirty = true;
  hotel->Mark(room, "RoomTrash", true);
  Status = GuestServiceState::LeaveRoom;
}

Routine<> Visitor::Rest() {
  HotelLife::Place& sofa = hotel->PlaceNamed("RestZone");
  if (sofa.taken) co_return;
  sofa.taken = true;
  co_await Go(sofa.point);
  Turn(false);
  co_await Act("sitdown");
  Loop("sit");
  co_await Seconds(2);
  co_await Order(Vec2(node->position) + Vec2{0, 180});
  co_await Act("sit_happy");
  Loop("sit_read");
  co_await Seconds(4);
  co_await Act("standup");
  sofa.taken = false;
}

// Until the waiter has brought it.
Routine<> Visitor::Order(Vec2 above) {
  static constexpr const char* kGoods[] = {"item_juice", "item_coffee", "item_cake", "item_towel"};
  wish = Cat("hotel11/", kGoods[Chance().Int(0, 4)]);
  Ref<Node> bubble = MakeFromTemplate("UI/Life/Wish", hotel->map_->Find("Hotel/UILayer"));
  bubble->position = above;
  bubble->Find<Image>("Icon")->picture = Picture::Named(wish);
  bubble->scale = {0, 0, 1};
  ScaleTo(bubble, 1, 0.25f)->SetEase(Ease::OutBack);
  AudioManager::PlaySound("sfx_Level_Order");
  co_await Until([this] { return wish.empty(); });
  bubble->Destroy();
  hotel->Earn(35);
}

// ---- the hotel

void ShowHotelLife() {
  SetSortingLayers({"Map", ""});
  Ref<Node> canvas = Node::Create("Canvas", nullptr);
  canvas->Add<ScreenCanvas>();
  canvas->Add<HotelLife>();
  AudioManager::PlayMusic("bg_hotel11/bg_hotel11_level", true);
}

void HotelLife::OnFirstFrame() {
  map_ = MakeFromTemplate(kMap, node);
  map_->Add<MapView>();
  path_ = map_->Find("Path")->Add<PointNodeParent>();
  keyPoints_ = ReadKeyPoints(map_->Find("KeyPoints"));
  insideRooms_ = ReadKeyLayers(map_->Find("KeyLayers"), *path_).At(eSceneLayerType::RoomInside);
  Lines().Init(11, keyPoints_, path_);

  std::vector<ResponseAreaConfig> areas;
  LoadJson(areas, Cat(kMap, ".areas.json"));
  for (const ResponseAreaConfig& area : areas) {
    bool room = area.HungNode.starts_with("Room_");
    places_.push_back({area.HungNode, area.PathNode, room});
    int look = room ? static_cast<int>(places_.size()) % 3 : 1;
    ShowLook(map_->Find(Cat("Hotel/", area.HungNode)), look);
    ShowLook(map_->Find(Cat("Hotel/BackgroundLayer/LayerBack/", area.HungNode)), look);
  }

  receptionist_ = Bring<Walker>("receptionist", SpawnReceptionist);
  receptionist_->Loop("idle1");
  waiter_ = Bring<Walker>("waiter", SpawnWaiter);
  waiter_->speed = 205;
  waiter_->Carry("");
  BindHud();
  StartRoutine(LetGuestsIn());
  StartRoutine(Receive());
  StartRoutine(Serve());
}

template <class T>
Ref<T> HotelLife::Bring(const std::string& avatar, eScenePointType where) {
  Ref<Node> who = MakeFromTemplate("Character/" + avatar, map_->Find("Npc"));
  Ref<T> walker = who->Add<T>();
  walker->AvatarName = avatar;
  walker->path = path_;
  walker->body = who->Find<SkeletonController>("Root");
  const SkeletonData* people = SkeletonData::Load("characters");
  const SkeletonData::Skin* skin = people ? people->FindSkin(avatar) : nullptr;
  walker->speed = skin ? 78 * skin->motion : 78;
  walker->Stand(keyPoints_.At(where));
  return walker;
}

Routine<> HotelLife::LetGuestsIn() {
  static constexpr const char* kGuests[] = {"business", "elderly", "surfer", "student", "artist", "chef"};
  for (int id = 1;; ++id) {
    co_await Until([this] {
      std::erase_if(guests_, [](auto& guest) { return !guest; });
      return static_cast<int>(guests_.size()) < guestsAtOnce;
    });
    Ref<Visitor> guest = Bring<Visitor>(kGuests[id % 6], GuestEnter);
    guest->ID = id;
    guest->hotel = this;
    guests_.push_back(guest);
    guest->StartRoutine(guest->Stay());
    co_await Seconds(Chance().Float(2, 6));
  }
}

Routine<> HotelLife::Receive() {
  using enum GuestServiceState;
  for (;;) {
    co_await NextFrame();
    auto waiting = std::find_if(guests_.begin(), guests_.end(), [this](auto& guest) {
      return guest && (guest->Status == WaitCheckOut || (guest->Status == WaitCheckIn && FreeRoom()));
    });
    if (waiting == guests_.end()) continue;
    Ref<Visitor> guest = *waiting;
    receptionist_->Turn(guest->node->position.x > receptionist_->node->position.x);
    receptionist_->Loop("work");
    co_await Seconds(2);
    receptionist_->Loop("idle1");
    guest->Status = guest->Status == WaitCheckIn ? DoneCheckIn : DoneCheckOut;
    Earn(25);
  }
}

Routine<> HotelLife::Fetch(std::string goods) {
  static constexpr const char* kMadeAt[][2] = {{"hotel11/item_juice", "Juice"},
                                               {"hotel11/item_coffee", "Coffee"},
                                               {"hotel11/item_cake", "Cake"},
                                               {"hotel11/item_towel", "Towel"},
                                               {"hotel11/item_cleaning_kit", "CleaningKit"}};
  for (auto& [made, where] : kMadeAt)
    if (goods == made) co_await waiter_->Go(PlaceNamed(where).point);
  ShowInHand(goods);
}

void HotelLife::ShowInHand(const std::string& goods) {
  waiter_->Carry(goods);
  Ref<Node> hand = hud_->Find("HandsIndicator/LeftHand");
  hand->SetActive(!goods.empty());
  if (!goods.empty()) hand->Find<Image>("LeftItem")->picture = Picture::Named(goods);
}

Routine<> HotelLife::Serve() {
  for (;;) {
    co_await NextFrame();
    auto waiting = std::find_if(guests_.begin(), guests_.end(), [](auto& guest) { return guest && !guest->wish.empty(); });
    auto dirty = std::find_if(places_.begin(), places_.end(), [](auto& place) { return place.dirty; });
    if (waiting != guests_.end()) {
      Ref<Visitor> guest = *waiting;
      co_await Fetch(guest->wish);
      co_await waiter_->Go(DoorOf(*guest));
      ShowInHand("");
      guest->wish.clear();
    } else if (dirty != places_.end()) {
      Place& room = *dirty;
      co_await Fetch("hotel11/item_cleaning_kit");
      co_await waiter_->Go(room.point);
      ShowInHand("");
      waiter_->Turn(true);
      waiter_->Loop("work");
      Mark(room, "Doorframe/vfx_GameIn_bubble/bubble", true);
      int busy = AudioManager::PlaySound("sfx_Level_Make", true);
      co_await Seconds(3);
      AudioManager::StopSoundById(busy);
      waiter_->Loop("idle");
      CleanUp(room);
    } else if (waiter_->CurrentPoint != keyPoints_.At(SpawnWaiter)) {
      co_await waiter_->Go(keyPoints_.At(SpawnWaiter));
    }
  }
}

// Comes for one guest, as taxis do: a copy of the map's.
Routine<> HotelLife::DriveTaxi(Ref<Visitor> guest) {
  Ref<Node> taxi = map_->Find("Taxi")->Clone(map_);
  auto at = [this](eScenePointType point) { return path_->GetNodePosById(keyPoints_.At(point)); };
  taxi->Get<Canvas>()->sortingOrder = path_->GetNodeByID(keyPoints_.At(TaxiEnter))->orderInLayer;
  taxi->position = at(TaxiEnter);
  taxi->SetActive(true);
  MoveTo(taxi, at(TaxiMidPoint), 4)->SetEase(Ease::OutCubic);
  co_await Seconds(4.2);
  Lines().RemoveGuestFromQueue(Queue::GuestWaitTaxiQueue, guest);
  guest->node->Destroy();
  MoveTo(taxi, at(TaxiExit), 4)->SetEase(Ease::InCubic);
  co_await Seconds(4);
  taxi->Destroy();
}

HotelLife::Place& HotelLife::PlaceNamed(std::string_view name) {
  auto found = std::find_if(places_.begin(), places_.end(), [&](const Place& place) { return place.name == name; });
  if (found == places_.end()) throw Missing(Cat("the map has no facility ", name));
  return *found;
}

HotelLife::Place* HotelLife::FreeRoom() {
  auto free = std::find_if(places_.begin(), places_.end(), [](const Place& place) { return place.room && !place.taken; });
  return free == places_.end() ? nullptr : &*free;
}

int HotelLife::InsideOf(const Place& room) const {
  for (const Weak<PointNode>& next : path_->GetNodeByID(room.point)->connects)
    if (next->orderInLayer == insideRooms_) return next->id;
  return room.point;
}

int HotelLife::DoorOf(const Visitor& guest) const {
  for (const Place& place : places_)
    if (place.room && InsideOf(place) == guest.CurrentPoint) return place.point;
  return path_->GetNodeByID(guest.CurrentPoint)->connects.front()->id;
}

void HotelLife::CleanUp(Place& room) {
  room.dirty = room.taken = false;
  for (const char* mark : {"RoomTrash", "Doorframe/vfx_GameIn_bubble/bubble", "Doorframe/vfx_GameIn_bubble/star"})
    Mark(room, mark, false);
  Mark(room, "Doorframe/vfx_GameIn_bubble/star", true);
}

void HotelLife::Mark(const Place& room, const char* what, bool shown) {
  for (const Ref<Node>& look : map_->Find(Cat("Hotel/", room.name))->Children())
    if (Ref<Node> mark = look->Find(what)) mark->SetActive(shown);
}

// ---- the panels over it

void HotelLife::BindHud() {
  hud_ = MakeFromTemplate("UI/HotelUI/HotelGameUI", node);
  if (CommonUtils::IsLE_16_10())
    for (const char* group : {"HandsIndicator", "TopRight", "GuestCount", "Timer", "TopCenterGroup"})
      hud_->Find(group)->scale = {0.82f, 0.82f, 1};
  for (const Ref<Button>& button : hud_->GetAllBelow<Button>())
    button->click.Add([] { AudioManager::PlaySound("sfx_ui_Common_ClickButton"); });
  hud_->Find<Button>("TopRight/PauseButton")->click.Add([this] { StartRoutine(Pause()); });
  hud_->Find<Button>("TopRight/Boost1")->click.Add([this] {  // everything is clean
    for (Place& place : places_)
      if (place.dirty) CleanUp(place);
  });
  hud_->Find<Button>("TopRight/Boost2")->click.Add([this] {  // everybody is served
    for (const Ref<Visitor>& guest : guests_) guest->wish.clear();
  });
  Earn(0);
}

Routine<> HotelLife::Pause() {
  UIManager& windows = UIManager::Instance();
  Time().timeScale = 0;
  windows.OpenWindow("HotelUI/Setting");
  co_await Until([&] { return !windows.IsWindowOpen("HotelUI/Setting"); });
  Time().timeScale = 1;
}

void HotelLife::Earn(int coins) {
  money_ += coins;
  if (coins > 0) AudioManager::PlaySound(money_ - coins < kGoal && money_ >= kGoal ? "sfx_Level_ReachGoal" : "sfx_Level_Money");
  Ref<Node> goal = hud_->Find("TopCenterGroup/LevelObjective");
  goal->Find<Label>("CurrentCount")->SetText(Cat(money_));
  goal->Find<Label>("TotalCount")->SetText(Cat(kGoal));
  goal->Find<Slider>("ProgressSlider")->Set(static_cast<float>(money_) / kGoal);
  goal->Find("Finished")->SetActive(money_ >= kGoal);
}

void HotelLife::OnDestroy() { Time().timeScale = 1; }  // its pause button held it

void HotelLife::OnFrame(float seconds) {
  day_ += seconds;
  if (day_ > kDay) day_ = 0, Earn(-money_);
  int left = static_cast<int>(kDay - day_);
  if (left == std::exchange(shownTime_, left)) return;
  hud_->Find<Label>("Timer/Time")->SetText(PelmUtils::displayTimeStr(left));
  hud_->Find<Image>("Timer/FillAreaGreen")->amount = 1 - day_ / kDay;
  hud_->Find<Label>("GuestCount/Count")->SetText(Cat(static_cast<int>(guests_.size())));
}

}  // namespace Vantrel
