// Rows of a map's table file, "Configs/Map11Config/mapconfigs": what stands there, what it makes, costs and earns.
//
// A tool is a kind of facility, an area a place where one stands: ten rooms of one kind are ten areas with one tool.
// A price is a list of three: for a guest with green, yellow and red patience.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "game/map/names.h"

namespace Vantrel::Config {

struct ToolsAreaConfig {
  DESCRIBED(ToolsAreaConfig);
  FIELD(int, Id);
  FIELD(int, Image);  // tool whose upgrades change its look
  FIELD(std::vector<int>, Output);  // items that it makes
  FIELD(bool, ShowOutput);
  FIELD(std::vector<int>, RelateID);  // for each of them, the tool whose upgrades make it better
  FIELD(bool, AutoWork);  // begins by itself
  FIELD(bool, TimeCost);
  FIELD(bool, ShowTimeCost);
  FIELD(bool, ShowTimeLast);
  FIELD(bool, ShowLove);
  FIELD(std::vector<int>, ItemNeed);  // what each of them is made of; 0: nothing
  FIELD(std::string, Audio);
  FIELD(int, Worker);  // 0 waiter, 1 receptionist
  FIELD(int, Type);  // eHotelComponentType
  FIELD(int, SpecialServiceType);
  FIELD(std::string, ServiceIcon);  // picture
  FIELD(int, SpecialTriggerType);  // ServiceTriggerType: when guests want it
  FIELD(std::vector<int>, VendingGoods);  // items that it sells, the first Slots of them
  FIELD(int, VendingTriggerType);  // ServiceTriggerType
};

using Vantrel::ResponseAreaConfig;  // where a tool stands

// One step of a tool or an item. Coins, Diamond and DeliveryTime are what the way to the next step costs.
struct HotelUpgradeConfig {
  DESCRIBED(HotelUpgradeConfig);
  FIELD(int, Id);
  FIELD(int, ItemId);  // tool or item
  FIELD(int, Level);  // 0: as it is at first
  FIELD(std::string, Name);
  FIELD(std::string, Desc);
  FIELD(bool, IsCombine);
  FIELD(std::vector<std::string>, CombineImage);  // "part#picture", when IsCombine
  FIELD(std::string, Image);
  FIELD(std::vector<std::string>, CombineImageUI);
  FIELD(std::string, ImageUI);
  FIELD(int, Patience);  // seconds that it adds for those who wait
  FIELD(std::vector<int>, Cost);  // price: what guests pay
  FIELD(std::vector<int>, Cost1);  // price: a room, on coming
  FIELD(std::vector<int>, Cost2);  // price: a room, on leaving
  FIELD(float, TimeCost);  // of work
  FIELD(float, TimeClean);
  FIELD(float, TimeLast);  // of a show, a game, a service
  FIELD(int, Slots);  // goods that lie ready
  FIELD(int, ToolCount);  // how many of them are open
  FIELD(int, LoveBonus);
  FIELD(int, Coins);
  FIELD(int, Diamond);
  FIELD(float, DeliveryTime);
  FIELD(int, UnlockLevelId);  // of step 0: the level that brings it
  FIELD(int, RecommendLevel);
  FIELD(int, RecommendPriority);  // smallest first; 0: not recommended
  FIELD(int, ShowPriority);  // place in the window
  FIELD(std::string, Demonstration);
};

// What staff carry.
struct ItemsConfig {
  DESCRIBED(ItemsConfig);
  FIELD(int, Id);
  FIELD(std::string, Name);
  FIELD(int, Type);
  FIELD(int, FormulaId);
  FIELD(float, ScaleInHand);
  FIELD(std::vector<float>, OffsetLeft);  // x and y from the hand when he looks right, or nothing
  FIELD(std::vector<float>, OffsetRight);
};

struct HotelFormulaConfig {
  DESCRIBED(HotelFormulaConfig);
  FIELD(int, Id);
  FIELD(int, Output);
  FIELD(std::vector<int>, Ingredients);
};

}  // namespace Vantrel::Config
