// Where a run begins when somebody asks for a place: ./play --level 11003, ./play --room 501. The scenes of levels and rooms go there
// once, in place of the main screen. Who hasn't come as far as the level is brought there, with the upgrades that are usual by then.
#pragma once

namespace Vantrel {

struct StartPlace {
  int level = 0, room = 0;  // 0: nobody asks for one
};
inline StartPlace& TheStartPlace() {
  static StartPlace place;
  return place;
}

}  // namespace Vantrel
