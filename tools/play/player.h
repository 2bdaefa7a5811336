// A player who isn't there: looks at the hotel now and then, decides, and taps. He knows only what a person would see.
#pragma once

#include <vector>

#include "game/level/scene/level_window.h"

namespace Vantrel {

struct Skill {
  const char* name;
  float looks;      // seconds between two decisions
  float mistakes;   // share of taps that go wrong
  std::size_t ahead;  // errands that he sets at a time
  bool pairs;       // fetches two things before he brings the first
};
const Skill* SkillNamed(std::string_view name);  // nullptr: there is none

class Player {
 public:
  explicit Player(const Skill& skill) : skill_(skill) {}
  void Play(float seconds);

 private:
  struct Wish {  // something that waits for the waiter
    Ref<HotelBaseComponent> where;
    int item = 0;      // that it takes; 0: only him
    float urgency = 0;
  };
  void Decide();
  bool GiveRoom();
  bool ServeDesk();
  bool WorkAlone();  // what staff do with bare hands
  bool Carry();
  std::vector<Wish> Wishes() const;
  Ref<HotelBaseComponent> SourceOf(int item) const;
  void Tap(const Ref<HotelBaseComponent>& facility);

  const Skill& skill_;
  std::vector<int> hands_;  // as they will be when all errands are done
  float wait_ = 0;
};

}  // namespace Vantrel
