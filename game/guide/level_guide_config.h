// The guides inside the levels, as designers write them: content/tables/GuideConfig/gameguide.json.
#pragma once

#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/level/session/guide_events.h"

namespace Vantrel {

// What a step's hole opens around.
// clang-format off
ENUM(HotelGGHoleBindTypeEnum, None, Area, Hand, Item, Npc, Objective, GuestCount, Guest, GuestInGold, GuestInSlot, LoveProgressBar,
     CancelMove, GuestInLevelRush);

// What a step does to the level as it begins.
ENUM(HotelGGStepActionTypeEnum, None, PauseGame, ResumeGame, WaitForSeconds, PauseTime, ResumeTime, PickTwoItems, RoomDirty,
     CallRoomService, FreeItem, GuestLeaveRoom, ShowRepeatLike, HideRepeatLike, DropItem, VendingMachineFullSupply);
// clang-format on

struct HotelGGGroup {
  DESCRIBED(HotelGGGroup);
  FIELD(int, Id);                     // of its done flag in the profile
  FIELD(std::string, Desc);
  FIELD(int, TriggerType);            // HotelGGEventTypeEnum: what starts it
  FIELD(std::string, TriggerValue1);  // the event's id; empty: any. Of LevelStart the level
  FIELD(std::vector<int>, AreaList);  // areas that provide only one food meanwhile
  FIELD(std::vector<int>, FoodList);  // which, at the same place
  FIELD(std::vector<int>, BlackAreaList);  // areas that take no taps meanwhile
};

struct HotelGGStep {
  DESCRIBED(HotelGGStep);
  FIELD(int, StepId);                 // their order in the group
  FIELD(int, GroupId);
  FIELD(std::string, Desc);
  FIELD(int, ActionType1);
  FIELD(std::string, ActionParm1);
  FIELD(int, ActionType2);
  FIELD(std::string, ActionParm2);
  FIELD(int, FinishType);             // HotelGGEventTypeEnum: what ends it
  FIELD(std::string, FinishParm1);    // ids of which the event has one, between commas; empty: any
  FIELD(float, DelayEndTime);         // seconds after which it ends whatever happens; 0: never
  FIELD(bool, FreeClick);             // the whole hotel takes taps
  FIELD(bool, AllowDoubleClick);      // hotels know only single taps
  FIELD(bool, HasMask);
  FIELD(bool, IsTransparentMask);
  FIELD(bool, HasCircle);
  FIELD(int, HoleBindType);
  FIELD(int, HoleBindValue);
  FIELD(float, HoleRadius);
  FIELD(float, HoleGradient);
  FIELD(bool, HasArrow);
  FIELD(std::string, DialogKey);      // text key; empty: nobody speaks
  FIELD(std::string, Voice);
  FIELD(std::vector<int>, DialogPos);
  FIELD(float, FixedDuration);        // seconds before which no tap ends it
  FIELD(std::vector<int>, HoleMarginPos);  // from the target; without one, from the middle of the screen
  FIELD(int, Character);
};

class HotelGGConfigManager : public Manager<HotelGGConfigManager> {
 public:
  std::vector<HotelGGGroup> GuideGroups;  // of two that fit the first one starts
  std::vector<HotelGGStep> GuideSteps;
  void ReadData();
  const HotelGGGroup* GetGroup(int id) const;
};

bool ReadNumber(std::string_view text, int& number);  // all of it is one
std::vector<int> ReadNumbers(std::string_view text);  // between commas; what isn't one is left out

}  // namespace Vantrel
