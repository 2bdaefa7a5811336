// One level, from its start to its result: clock, guests, counters, objective, and what loses it.
//
// level_session.cpp    set-up, start, the clock and who comes when
// reception.cpp        the desks and the small lines of facilities
// counters.cpp         what is counted, boosters, orders of events
// level_end.cpp        won, lost, and the second chance
// level_record.cpp     what is reported of it
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/graphics/picture.h"
#include "game/level/facilities/facility.h"
#include "game/level/guests/guest.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace Config {
struct DynamicDifficultyConfig;
struct HotelLevelConfig;
}  // namespace Config

ENUM(eConditionType, None, Money, Like, Satisfaction, MatchRoom);                                       // what it is won by
ENUM(eFaildConditionType, None, Drop, MissOrder, MissGuest, UnmathchRoom, CancelMoveStep);  // what loses it at once
ENUM(LevelChanceType, None, GuestOver, OrderSkipped);

struct FailData {  // what the notice points at
  eFaildConditionType FailType = eFaildConditionType::None;
  Ref<Guest> FailGuest;
  Vec2 FailPosition;  // in the world; (0, 0): nowhere
  Picture NeedsSprite;
};

class HotelLevelCollection {
 public:
  HotelLevelCollection();
  ~HotelLevelCollection();

  // ---- the level
  const Config::HotelLevelConfig* HotelLevelConfig = nullptr;
  std::shared_ptr<const Config::DynamicDifficultyConfig> DynamicDifficultyConfig;
  float LevelTime = 0, LastTime = 0;  // seconds in all, and left
  int RemainGuestCount = 0;           // still to come
  eConditionType CompleteCondition = eConditionType::None;
  int CompleteTarget = 0;
  std::vector<eFaildConditionType> FailConditions, FailReasons;  // those it has, and those met, in order
  FailData TheFailData;
  bool IsCheckInReception = false;    // one desk for both
  bool IsStart = false, IsPause = false, IsPauseTime = false, IsEnding = false, IsInGuide = false;
  bool IsUseTimelineConfig = false;   // the guests of a guide come first
  bool GiveUpChance = false;
  int BuyReviveCnt = 0, WatchAdReviveCount = 0;
  std::vector<Ref<Guest>> CurrentGuestList;

  void ReloadData();
  void CleanLevel();
  void Start(const std::vector<int>& boosters);  // item ids
  void Tick(float seconds);
  void Pause();
  void Resume();
  void PauseTime();
  void ResumeTime();
  void End();                                     // by time, by a fail, or because all guests have left
  bool IsComplete() const;
  void TakeChance(LevelChanceType type);
  void TakeWeakenChance(LevelChanceType type);    // for a video
  void SendLevelInfoBI();
  static eConditionType ConvertToCondition(int objectiveType);
  static eFaildConditionType ConvertToFailCondition(int failType);

  // ---- counted
  int Money = 0, LikeCount = 0, SatisfactionCount = 0, MatchRoomCount = 0;
  float ExtraMoney = 1, ExtraMoveSpeed = 1, ExtraWorkTime = 1;  // by boosters
  int AllRoomOrderCount = 0;
  int GoldOrderCount = 0, FinishedGoldOrder = 0, RemainGoldOrder = 0;
  int LevelRushOrderCount = 0, FinishedLevelRushOrder = 0, RemainLevelRushOrder = 0;
  int RemainEasterEggOrder = 0, EasterEggCount = 0;
  Picture LevelRushSprite;
  void AddMoney(int money);
  void AddLike(const Ref<Guest>& guest);
  void AddSmile(const Ref<Guest>& guest);
  void AddMatchRoom(const Ref<Guest>& guest);
  void AddGoldOrderNum(const Ref<Guest>& guest);
  void AddLevelRushOrderNum(const Ref<Guest>& guest);
  void AddEasterEggCnt();
  void AddFinishWorkCnt(const std::string& workTag, int count);
  void GuestFinish(const Ref<Guest>& guest);
  int GetCurrent(eConditionType condition = eConditionType::None) const;  // None: the level's own
  void AddCurrentMainObject(int value);
  Picture GetMainObjectiveSprite() const;

  // ---- guests
  bool IsReachCheckInCeiling() const;
  bool IsCallingServicesReachCeiling() const;
  int AllowCallServiceCountNow() const;
  std::vector<Ref<Guest>> CurrentNormalGuests() const;
  int UseNewGuestId();
  void ReSetNewGuestId();
  void ChangeRemainGuestCount(int change, bool tell);
  bool HasParkingServiceNow = false;
  void GuestHandoverCar(const Ref<HotelCar>& car);

  // ---- the desks
  void OnGuestArrivedReception(const Ref<Guest>& guest, GuestServiceState state);
  void OnGuestLeaveReception(int guestId, GuestServiceState state);
  void CheckIn();
  void CheckOut();
  void CheckInOrOut();
  eCanWorkReason CanCheckIn() const;
  eCanWorkReason CanCheckOut() const;
  eCanWorkReason CanCheckInOrOut() const;
  int CheckInQueueCount() const;
  int GetRecommendRoomType(int originalRoomType);
  void SetGuestRoomTypeList(std::vector<int> types);

  // ---- lines at facilities
  void OnGuestArrivedSpecialService(int serviceId, const Ref<Guest>& guest);
  void OnGuestExitSpecialService(int serviceId, const Ref<Guest>& guest);
  void OnGuestArrivedFountain(const Ref<Guest>& guest);
  void OnGuestExitFountain(const Ref<Guest>& guest);
  void OnGuestArrivedStage(const Ref<Guest>& guest);
  void OnGuestExitStage(const Ref<Guest>& guest);
  void OnGuestArrivedSlotQueue(const Ref<Guest>& guest);
  Ref<Guest> GetSlotGuest();  // the next who wants to play

  // ---- for guides
  Ref<Guest> GetGoldOrderGuest() const;
  Ref<Guest> GetLevelRushOrderGuest() const;
  Ref<Guest> GetCallSlotGuest() const;
  Ref<Guest> CallSlotGuest;
  bool SentLoverOrderGuideEvent = false;
  bool NeedShowRepeatLike = false;
  void VendingMachineFullSupply();
  // Its private part is its owner's to write.
};

}  // namespace Vantrel
