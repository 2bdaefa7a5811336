// What a room's artist says of its places: "RoomRes/Configs/Room/Room501/RoomNode", a list of these. tools/room makes it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

struct RoomNodeBaseCfg {
  DESCRIBED(RoomNodeBaseCfg);
};

struct Quennet7RoomNodeCfg : RoomNodeBaseCfg {
  struct Item {
    struct Offset {  // from the room's middle, upwards
      DESCRIBED(Offset);
      FIELD(int, offsetX);
      FIELD(int, offsetY);
    };
    using Offsets = OrderedMap<std::string, Offset>;
    DESCRIBED(Item);
    FIELD(std::string, id);  // "50108_2#bench_2": its template; before the _ stands the place, behind the # the icon
    FIELD(bool, isOld);      // there before anything was chosen
    // Where its bubble points. By what stands in another place, or under "" always; the last that fits counts.
    FIELD(Offsets, offsets);
  };
  DESCRIBED(Quennet7RoomNodeCfg, RoomNodeBaseCfg);
  FIELD(std::int64_t, id);
  FIELD(std::vector<Item>, items);
  FIELD(int, renderQueue);  // of things that lie over each other the highest is tapped
  FIELD(std::string, beizhu);
};

}  // namespace Vantrel
