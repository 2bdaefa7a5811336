// Who and what is in the hotel that is open now: how those who belong to one level find each other. Empty while no hotel is open.
//
//   TheHotel().level->AddMoney(20);
#pragma once

#include <memory>

#include "engine/base/object.h"

namespace Vantrel {
using namespace engine;

class HotelCableCar;
class HotelElevator;
class HotelGameUIController;
class HotelLevelCollection;
class HotelLevelRewardModel;
class HotelMapBaseController;
class HotelTaxi;
class HotelUpgradeModel;
class Musician;
class Receptionist;
class Waiter;

struct Hotel {
  Ref<HotelMapBaseController> map;              // the scene
  std::shared_ptr<HotelLevelCollection> level;  // what is being played there, or will be next
  std::shared_ptr<HotelUpgradeModel> upgrades;  // of its facilities
  std::shared_ptr<HotelLevelRewardModel> rewards;  // of its chapters
  Ref<HotelGameUIController> hud;               // while a level runs
  Ref<Waiter> waiter;
  Ref<Receptionist> receptionist;
  Ref<Musician> musician;                       // these and those below only in hotels that have them
  Ref<HotelTaxi> taxi;                          // after which each taxi is made
  Ref<HotelCableCar> cableCar;
  Ref<HotelElevator> elevator;                  // then guests come and go by it
};
Hotel& TheHotel();

}  // namespace Vantrel
