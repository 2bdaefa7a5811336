// The window of a hotel: its scene, what stands in it, who walks through it, and the player's taps on it.
//
// level_window.cpp     the scene made playable: tap areas, points, facilities, vehicles, staff
// level_view.cpp       zoom, taps, pause
// level_guests.cpp     guests, and what the level and its guides ask of the scene
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/framework/node_pool.h"
#include "game/level/facilities/rooms.h"
#include "game/level/facilities/services.h"
#include "game/level/facilities/shows.h"
#include "game/level/facilities/vehicles.h"
#include "game/level/guests/guest.h"
#include "game/level/walk/key_points.h"
#include "game/level/walk/point_graph.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace Config {
struct HotelWorldMapConfig;
}  // namespace Config

class HotelMapBaseController : public UIWindowController {
  DESCRIBED(HotelMapBaseController, UIWindowController);

 public:
  void Init(const Config::HotelWorldMapConfig& map);  // builds the scene; once for each visit
  bool IsMap() const override { return true; }

  // ---- the scene
  static SimpleNodePool* NodePool();  // of the hotel that is open; nullptr: none
  Ref<Node> GuestRoot, MapUILayer, EffectRoot;
  Ref<PointNodeParent> PointPath;
  int GetKeyPoint(eScenePointType kind) const;  // its point; -1: the hotel has none
  bool HasKeyPoint(eScenePointType kind) const { return GetKeyPoint(kind) >= 0; }
  Vec2 GetKeyPointPos(eScenePointType kind) const;
  int GetKeyLayer(eSceneLayerType kind) const;
  void ReSetEmployees(bool resetPoint);         // makes those who are missing or have changed their clothes

  // ---- facilities, in the order of their rows
  std::vector<Ref<HotelBaseComponent>> HotelComponents;
  Ref<HotelReceptionComponent> Reception;       // the desk for both, if there is one
  Ref<FountainComponent> Fountain;
  Ref<HotelGuestComponent> CarStop;
  Ref<StageComponent> Stage;
  Ref<LoverComponent> LoverTable;
  Ref<MusicianComponent> MusicianPlatform;
  Ref<HotelBaseComponent> GetComponentByAreaID(int areaId) const;
  Ref<HotelBaseComponent> GetComponentByToolID(int toolId) const;
  void WaitToShowUnlock(int toolId);
  void ShowComponentUpgradeAnim();
  void ShowComponentUnlockAnim();

  // ---- guests
  std::vector<Ref<Guest>> AllGuestsInMap;
  std::vector<Ref<HotelTaxi>> TaxiList;
  Ref<Guest> SelectGuest;                       // for whom a room is being chosen
  Ref<Guest> CreateGuest(int id, const Config::HotelTimelineConfig& row, bool isDrive);
  Ref<Guest> CreateGuest(int id, const Config::SpecialTimelineConfig& row);
  Ref<Guest> GetGuestByID(int id) const;
  void GuestExit(const Ref<Guest>& guest);
  void RealStart();                             // play begins
  void OnLevelClean();                          // everybody out, everything as it was

  // ---- rooms and boosters
  void ShowRoomCanUse();
  void HideRoomCanUse();
  bool HasFreeOrDirtyRoom() const;
  bool OneNoServiceGuestLeaveRoom();
  bool IsHaveNothingToDo() const;               // the player waits for the next guest
  bool HasCanFinishWork() const;
  void FinishAll();
  bool HasNeedResetPatience() const;
  void ResetPatienceAndSmile();

  // ---- view and taps
  void OutHotelView();                          // behind the main screen
  void InHotelView();                           // to play
  void SetAllowClickDesk(bool allowed);         // taps on facilities
  void SetAllowDoubleClickDesk(bool allowed);
  bool TapAt(Vec2 world, bool force = false);   // as a finger there; false: it hit nothing
  void Pause();
  void Resume();
  void AllRoomDirty();
  void TriggerGuestLeaveRoom(int guestId);
  void TriggerGuestCallService(int guestId);
  // Its private part is its owner's to write.
};

}  // namespace Vantrel
