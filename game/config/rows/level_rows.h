// Rows of a map's table file, "Configs/Map11Config/mapconfigs": its levels and who comes to them.
//
// Times are seconds of the level's clock. A range is a list of two, from and to. Lists named Weight stand beside the list that they
// weigh. Rooms and services are meant by the Id of their ToolsAreaConfig, ordered items by that of their ItemsConfig.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;
ENUM(LevelDifficulty, None, Easy, Normal, Hard);
}  // namespace Vantrel

namespace Vantrel::Config {

// A level in one of its three difficulties.
struct HotelLevelConfig {
  DESCRIBED(HotelLevelConfig);
  FIELD(int, LevelId);  // map * 1000 + number
  FIELD(int, LevelNumber);
  FIELD(int, GuestCount);  // not counting special guests
  FIELD(int, GuestGroupFirst);  // so many make the first wave
  FIELD(int, GuestGroupFinal);
  FIELD(int, TimeOut);  // how long it lasts
  FIELD(bool, LevelType);  // a challenge: pays twice
  FIELD(int, ObjectiveType);  // 0 money, 1 likes, 2 smiles, 3 right rooms
  FIELD(int, ObjectiveValue);
  FIELD(float, ObjectiveValueAdjust);
  FIELD(std::vector<int>, FailType);  // eFaildConditionType: what loses it at once
  FIELD(std::vector<int>, OverridePatience);
  FIELD(std::vector<float>, GuestTimeline);  // how long after the one before each guest comes
  FIELD(std::vector<int>, RoomType);
  FIELD(std::vector<int>, RoomTypeWeight);
  FIELD(std::vector<int>, RoomServiceItems);
  FIELD(std::vector<int>, RoomServiceWeight);
  FIELD(std::vector<float>, RoomStayTime);  // range
  FIELD(std::vector<int>, RoomOrderCount);  // of each guest
  FIELD(int, RoomServiceTotal);
  FIELD(int, RoomServiceLimit);  // calls at one time
  FIELD(float, SpecialServiceRatio);  // for each guest and service
  FIELD(std::vector<int>, SpecialServiceArea);
  FIELD(std::vector<int>, SpecialServiceWeight);
  FIELD(std::vector<int>, GuestTypeGroup);
  FIELD(std::vector<int>, GuestTypeGroupWeight);
  FIELD(std::vector<int>, SlotCount);  // games of single guests
  FIELD(int, GuestDriveLimit);  // come by car at most
  FIELD(std::vector<float>, GuestDriveInterval);  // range
  FIELD(bool, DynaimcFill);
  FIELD(int, Chapter);  // levels up to the next reward
  FIELD(std::string, Reward);  // "601,1;102,50": items and how many, at the chapter's end
  FIELD(int, GoldOrderCount);
  FIELD(float, DefaultFailTime);  // fails before it is won, as expected
  FIELD(float, DefaultCoinCost);  // that upgrades have cost by then, as expected
  FIELD(std::vector<int>, GeneratorCount);  // orders of each wave of room service
  FIELD(std::vector<int>, GeneratorCondition);  // time to the next wave; 0: when this one is served
  FIELD(std::vector<float>, GeneratorTimeLimit);  // in which a wave must find its guests
  FIELD(std::vector<int>, LoveProcessValue);  // steps of the lovers' bar
  FIELD(std::vector<int>, LoveProcessReward);  // what each adds to the objective
  FIELD(float, VendingRatio);  // share of guests who buy at the machine
  FIELD(int, VendingTools);  // the machine; 0: none
};

// What the levels behind the last one have more than those that they repeat. The row with Id 1 is for the first round.
struct HotelLoopLevelConfig {
  DESCRIBED(HotelLoopLevelConfig);
  FIELD(int, Id);
  FIELD(int, GuestCount);
  FIELD(int, Timeout);
  FIELD(int, ObjectiveValue0);
  FIELD(int, ObjectiveValue1);
  FIELD(int, ObjectiveValue2);
  FIELD(int, ObjectiveValue3);
  FIELD(int, RoomServiceTotal);
  FIELD(std::vector<float>, RoomStayTime);
  FIELD(std::vector<int>, RoomOrderCount);
  FIELD(int, RoomServiceLimit);
  FIELD(std::vector<int>, Chapter);  // places in the round that give Reward1, Reward2, Reward3
  FIELD(std::string, Reward1);
  FIELD(std::string, Reward2);
  FIELD(std::string, Reward3);
};

// A guest who comes to a level. Rows in the file are for levels that a guide leads through; others are made by chance.
struct HotelTimelineConfig {
  DESCRIBED(HotelTimelineConfig);
  FIELD(int, Id);
  FIELD(int, LevelId);
  FIELD(float, SpawnInterval);  // after the guest before
  FIELD(int, RoomType);
  FIELD(std::vector<int>, SpecialService);
  FIELD(std::vector<float>, RoomServiceInterval);  // when each order comes, counted from the room's door
  FIELD(std::vector<int>, RoomService);  // what is ordered then
  FIELD(float, RoomStayTime);
  FIELD(int, PatiencePhase);  // 3 green, 2 yellow, 1 red
  FIELD(int, GroupId);
  FIELD(int, BornType);  // 0: at the entrance; else in the room of this area
  FIELD(bool, IsDriving);
  FIELD(int, SlotCount);  // games to play
  FIELD(int, VendingTools);  // the machine to buy at; 0: none
};

// A guest who doesn't want a room but rests or meets somebody.
struct SpecialGuestConfig {
  DESCRIBED(SpecialGuestConfig);
  FIELD(int, LevelId);
  FIELD(float, Spawn);  // level time
  FIELD(int, Destination);  // area
  FIELD(std::vector<float>, WaitTime);  // range, before the first order
  FIELD(std::vector<float>, OrderInterval);  // range
  FIELD(int, OrderCount);
  FIELD(std::vector<int>, OrderItems);
  FIELD(std::vector<int>, OrderService);
  FIELD(std::vector<int>, ItemsWeight);  // of OrderItems, then of OrderService
  FIELD(int, OrderRule);  // 0 mixed, 1 items first, 2 services first
  FIELD(int, GuestGroup);
  FIELD(std::string, GuestAction);  // clip that plays meanwhile
  FIELD(int, GuestType);  // 0: to a rest zone, 1: to the lovers' table
};

// The same when a level has begun: what was left to chance is settled.
struct SpecialTimelineConfig {
  DESCRIBED(SpecialTimelineConfig);
  FIELD(int, Id);
  FIELD(int, LevelId);
  FIELD(float, Spawn);
  FIELD(int, Destination);
  FIELD(float, WaitTime);
  FIELD(int, OrderCount);
  FIELD(std::vector<float>, OrderInterval);
  FIELD(std::vector<int>, OrderList);
  FIELD(int, GroupId);
  FIELD(std::string, GuestAction);
  FIELD(int, GuestType);
};

// A kind of guest.
struct GuestGroupConfig {
  DESCRIBED(GuestGroupConfig);
  FIELD(int, Id);
  FIELD(float, MoveSpeed);
  FIELD(float, HotDuration);  // must cool down so long before checking in; 0: needn't
  FIELD(std::vector<float>, WatchDuration);  // range, at a show
  FIELD(std::vector<float>, Patience);  // green, yellow and red step
  FIELD(std::vector<std::string>, AvatarGroup);  // one of these templates in Character/
  FIELD(std::vector<std::string>, Viechles);  // one of these cars
};

// Makes a level easier for those who have lost it often.
struct DynamicDifficultyConfig {
  DESCRIBED(DynamicDifficultyConfig);
  FIELD(int, Id);
  FIELD(std::vector<int>, FailRange);  // so many times, both ends included
  FIELD(float, TimelineAdjust);  // factor of the times between guests
  FIELD(int, CheckInLimit);
  FIELD(int, RoomServiceLimit);
  FIELD(float, GeneratorTimeLimitAdjust);  // factor
  FIELD(float, PatienceAdjust);  // factor
  FIELD(float, TimeCostAdjust);  // factor, never 0
  FIELD(float, TimeCleanAdjust);  // factor, never 0
  FIELD(std::vector<float>, TimeRestAdjust);  // range, in the room before leaving
};

}  // namespace Vantrel::Config
