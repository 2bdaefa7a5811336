// What is carried, ordered and served in a level.
#pragma once

#include <memory>
#include <string>

#include "engine/graphics/picture.h"
#include "game/config/rows/facility_rows.h"
#include "game/level/guests/guest_states.h"

namespace Vantrel {
using namespace engine;

struct HotelItemData {  // a drink, a towel ...
  const Config::ItemsConfig* itemCfg = nullptr;
  const Config::HotelUpgradeConfig* upgradeCfg = nullptr;  // of the level at which it is made now
  std::string GetImage(bool isForUI) const;
  Picture GetSprite(bool isForUI) const;
};
using HotelItem = std::shared_ptr<HotelItemData>;
HotelItem MakeItem(int itemId);  // at the level at which it is made now; empty, and logged: a table lacks it

struct HotelServiceData {  // a photograph, a show ...
  const Config::ToolsAreaConfig* toolsAreaConfig = nullptr;
  std::string GetImage() const;
  Picture GetSprite() const;
  float GetTimeCost() const;
  SpecialServiceType ServiceType() const;
  int RelateAreaId() const;
};
SpecialServiceType ServiceTypeOf(int type);  // of a table; None: there is no such type

}  // namespace Vantrel
