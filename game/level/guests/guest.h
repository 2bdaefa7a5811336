// A visitor: comes, waits at the desk, sleeps, orders, pays and leaves, with a limited patience for each need.
//
// guest.cpp        its beginning, its end, and what it is reset to
// guest_road.cpp   the way through the hotel, from the entrance to the exit
// guest_patience.cpp, guest_orders.cpp, guest_scoring.cpp, guest_visits.cpp, guest_looks.cpp
#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/picture.h"
#include "game/level/session/level_items.h"
#include "game/level/walk/character.h"

namespace Vantrel {

namespace Config {
struct GuestGroupConfig;
struct HotelTimelineConfig;
struct SpecialTimelineConfig;
}  // namespace Config
class HotelGuestComponent;
class HotelRestZoneComponent;
class LoverComponent;
class NeedsIndicator;
class RoomComponent;
class SlotComponent;
class VendingMachineComponent;

struct GeneratorRoomServiceInfo {  // an order that the generator has given to a guest
  int GeneratorId = 0, ServiceId = 0;
};

class Guest : public Character {
  DESCRIBED(Guest, Character);

 public:
  static constexpr int MaxPatience = 3;  // steps: green, yellow, red

  // ---- set by the level's window before Init
  std::shared_ptr<Config::HotelTimelineConfig> TimelineInfo;      // its own copy; empty for a special guest
  std::shared_ptr<Config::SpecialTimelineConfig> SpecialTimeline;
  bool IsDriveGuest = false;

  // ---- what others read
  GuestServiceState Status = GuestServiceState::None;
  const Config::GuestGroupConfig* GroupConfig = nullptr;
  int CurPatience = MaxPatience;             // 0: its time is over
  std::shared_ptr<HotelItemData> NeedServiceItem;      // what it wants now, or
  std::shared_ptr<HotelServiceData> NeedServiceTool;
  int AllServiceCount = 0, CalledServiceCount = 0;
  bool IsAngry = false;
  bool IsNeedCheckIn = false, IsNeedCooling = false;
  bool IsHotSpringGuest = false, IsInHotSpring = false;
  bool IsGoldOrderNow = false, IsLevelRushOrderNow = false, IsEasterEggOrderNow = false;
  Ref<HotelCar> GuestCar;

  bool IsSpecialGuest() const { return SpecialTimeline != nullptr; }
  bool IsHotGuest() const;
  int UnCallServiceCount() const;
  bool IsRemainServices() const { return UnCallServiceCount() > 0; }
  bool CanAcceptRoomServiceNow() const;
  bool IsExitHotelState() const;      // on its way out
  bool IsTimeStart() const;           // its patience runs
  Vec2 NeedsIndicatorPosition() const;  // in the world
  Picture NeedsItemSprite() const;

  // ---- the level's window and session
  void Init() override;
  void Reset();
  void Tick(float seconds) override;
  void EnterHotel();
  void EnterToRestZone();
  void EnterToLoverZone();
  void ForceToExitPoint();            // sent out at the end of a level
  void ToExitPoint(bool isForce);
  void Exit();                        // it is gone
  void Hide();
  void Show();
  void UseMiniTimer(bool mini);       // it stands behind others at the desk
  void TriggerCallService();          // guides: the next order now
  void TriggerLeaveRoom();
  void ResetTime();                   // boosters
  void ResetTimeAndSmile();

  // ---- facilities
  void DoService();                   // what it waits for has been done
  void GoToRoom(const Ref<RoomComponent>& room);
  void SetInRoom(const Ref<RoomComponent>& room);
  bool AcceptRoomService(const GeneratorRoomServiceInfo& order);
  void SetCallRoomServiceAble(bool isAble);
  void AfterGeneratorService(bool isNoService);
  void CallSpecialService(int serviceId);
  void CallVendingService();
  void CallSlotService(const Ref<SlotComponent>& slot);
  void PlaySlot(float seconds);
  void Cooling(float seconds);
  void WatchingShow(float seconds);
  void HintStageRequest(const Picture& show);
  void TryShowBlessing(int type);     // 1 little, 2 great, 3 bad luck
  void SetLoverEffect(bool visible);

  float MoveTimeScale() const override { return CurrentSpeed / 80; }
  void ReviseOrientation() override;
  std::string GetRunAniName() const override;
  std::string GetIdleAniName() const override;
  std::string GetHappyAniName() const override;
  std::string GetAngryAniName() const override;
  void ChangeAnimation(const std::string& name, bool loop = true, Call callback = nullptr, float duration = 0,
                       float timeScale = 1) override;
  // Its private part is its owner's to write.
};

}  // namespace Vantrel
