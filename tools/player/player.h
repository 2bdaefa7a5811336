// A player who isn't there: looks at the hotel, decides, and taps. He knows only what a person would see, and needs a person's time.
#pragma once

#include <map>
#include <vector>

#include "engine/base/random.h"
#include "game/level/scene/level_window.h"

namespace Vantrel {

struct Skill {
  const char* name;
  float notices;  // seconds until he has seen that something is wanted
  float taps;  // a second, at most
  float mistakes;  // share of taps that hit what stands beside the thing he meant
  std::size_t ahead;  // errands that the waiter has at a time
  float pairs;  // how often he has two things fetched before the first is brought
};
const Skill* SkillNamed(std::string_view name);  // nullptr: there is none

class Player {
 public:
  explicit Player(const Skill& skill, float day = Chance().Float());  // 0: his best, 1: his worst
  bool Play(float seconds);  // true: he has tapped
  float Idle() const { return now_ - wanted_; }  // seconds in which nothing has asked for a tap

 private:
  struct Wish {  // somebody or something waits for the staff
    Ref<HotelBaseComponent> where;
    int item = 0;  // that has to be brought; 0: nothing
    float urgency = 0;
  };
  using Errand = std::pair<const HotelBaseComponent*, int>;  // a place, and the item that it wants

  bool Decide();  // false: there is nothing to tap now
  bool HasSeen(const Ref<HotelBaseComponent>& where, int item = 0);
  void Forget();
  bool GiveRoom();
  bool SendReceptionist();
  bool SendWaiter();
  std::vector<Wish> Wishes();
  std::vector<int> HandsAfterErrands() const;
  Ref<HotelBaseComponent> SourceOf(int item) const;  // nullptr: nobody has one ready
  void Tap(const Ref<HotelBaseComponent>& facility);

  const Skill& skill_;
  float form_;  // today he is so much slower than usual
  float now_ = 0, nextTap_ = 0, wanted_ = 0;
  Ref<Guest> choosesFor_;  // a room
  float choosesSince_ = 0;
  std::map<Errand, float> since_;  // when he first could have seen it
  std::map<Errand, float> looked_;  // and when he saw it last
};

struct GameEnd {
  bool hasWon = false;
  float seconds = 0;  // that it took
};
GameEnd PlayToTheEnd(const Skill& skill);  // the level that is next, without a second chance

}  // namespace Vantrel
