// Life in the hotel, as long as no level can be played: guests come, wait at the desk, sleep, order and leave, and the staff
// looks after them. This folder goes when levels come; all that it stands on stays.
#pragma once

#include "game/level/walk/key_points.h"
#include "game/life/walker.h"

namespace Vantrel {

class HotelLife;

class Visitor : public Walker {
 public:
  Weak<HotelLife> hotel;
  std::string wish;  // the picture of what it waits for
  Routine<> Stay();  // from the street to the street

 private:
  Routine<> WaitInLine(MapPointQueueType line);
  Routine<> Sleep();
  Routine<> Rest();
  Routine<> Order(Vec2 above);
};

class HotelLife : public Component {
 public:
  struct Place {
    std::string name;
    int point;           // where staff stand
    bool room, taken = false, dirty = false;
  };

  int guestsAtOnce = 9;

  void OnFirstFrame() override;
  void OnFrame(float seconds) override;
  void OnDestroy() override;

 private:
  friend class Visitor;
  template <class T>
  Ref<T> Bring(const std::string& avatar, eScenePointType where);
  Routine<> LetGuestsIn();
  Routine<> Receive();    // the receptionist's day
  Routine<> Serve();      // the waiter's
  Routine<> Fetch(std::string goods);
  Routine<> DriveTaxi(Ref<Visitor> guest);
  Place& PlaceNamed(std::string_view name);
  Place* FreeRoom();
  int InsideOf(const Place& room) const;
  int DoorOf(const Visitor& guest) const;                      // or beside it: where it can be served
  void Mark(const Place& room, const char* what, bool shown);  // "DoorClosed", "RoomTrash"
  void CleanUp(Place& room);
  void ShowInHand(const std::string& goods);                   // of the waiter, and on the HUD
  void Earn(int coins);
  void BindHud();
  Routine<> Pause();                                           // while the settings are open

  Ref<Node> map_, hud_;
  Ref<PointNodeParent> path_;
  KeyPoints keyPoints_;
  int insideRooms_ = 0;   // the layer
  std::vector<Place> places_;
  std::vector<Ref<Visitor>> guests_;
  Ref<Walker> receptionist_, waiter_;
  int money_ = 0;
  float day_ = 0;         // seconds since the last one began
  int shownTime_ = -1;
};

void ShowHotelLife();     // builds the scene

}  // namespace Vantrel
