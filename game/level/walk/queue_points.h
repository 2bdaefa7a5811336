// The lines in which guests wait: each a row of places on the map, the head first.
//
// A guest who leaves a line lets those behind move up a place; at the exit, the fountain and the stage places stay as they are.
#pragma once

#include <vector>

#include "game/framework/manager.h"
#include "game/level/walk/character.h"
#include "game/level/walk/key_points.h"

namespace Vantrel {

struct QueuePointInfo {
  MapPointQueueType PointQueueType;
  eScenePointType PointType;
  int PointId;                             // its path point
  std::vector<Weak<Character>> GuestsInPoint;  // mostly one; more can share the tail of a full line

  bool Holds(const Ref<Character>& guest) const;
  bool Empty() const;  // those that are gone for good take no place
};

class HotelQueuePointManager : public Manager<HotelQueuePointManager> {
 public:
  using Line = std::vector<QueuePointInfo>;

  int MapId = 0;
  KeyPoints KeyPointsInScene;
  Line CheckInQueuePointList, CheckOutQueuePointList, GuestExitQueuePointList, FeatureQueuePointList, GuestWaitTaxiPointList,
      FountainQueuePointList, ReceptionCheckQueuePointList, SlotQueuePointList, StageQueuePointList, SouvenirQueuePointList;

  // Builds a map's lines of the key points that it has.
  void Init(int mapId, KeyPoints keyPointsInScene, Ref<PointNodeParent> pointPath);
  bool SetQueuePoint(MapPointQueueType queueType, eScenePointType pointType);
  void ClearGuests();  // but for those at the exit and the taxi stop

  // ---- places; nullptr: none. They stay where they are until the next Init.
  Line* GetPointQueue(MapPointQueueType queueType);
  bool IsQueuePoint(int pointId);
  bool IsPointInQueue(MapPointQueueType queueType, int pointId);
  bool IsLastPointOfQueue(MapPointQueueType queueType, int pointId);
  MapPointQueueType GetQueueTypeByKeyPoint(eScenePointType keyPointType);
  QueuePointInfo* GetLastPointInfoOfQueue(MapPointQueueType queueType);
  QueuePointInfo* GetNextPointInfoInQueue(MapPointQueueType queueType, int pointId);  // right behind it
  QueuePointInfo* GetUseablePointFromQueueHead(MapPointQueueType queueType);  // the first free one, or the tail
  QueuePointInfo* GetUseablePointFromQueueTail(MapPointQueueType queueType);  // right behind the last guest, free or not
  static bool IsWantMoveInQueue(MapPointQueueType queueType);                 // do guests move up in it?
  bool IsNeedTurn(MapPointQueueType queueType, int pointId);                  // to the right, to face what the line is for

  // ---- guests
  bool SetGuestInQueue(MapPointQueueType queueType, int pointId, const Ref<Character>& guest);
  bool RemoveGuestFromQueue(MapPointQueueType queueType, int pointId, const Ref<Character>& guest);
  bool RemoveGuestFromQueue(MapPointQueueType queueType, const Ref<Character>& guest);
  bool RemoveGuestFromAllQueue(const Ref<Character>& guest);
  bool IsGuestInQueue(MapPointQueueType queueType, const Ref<Character>& guest, QueuePointInfo*& queuePointInfo);
  int GetIndexInQueue(MapPointQueueType queueType, const Ref<Character>& guest);  // -1: not there
  std::vector<Ref<Character>> GetAllGuestInQueue(MapPointQueueType queueType);
  Ref<Character> GetGuestFromQueue(MapPointQueueType queueType, int pointId);
  bool ExistGuestInQueue(MapPointQueueType queueType);
  bool ExistGuestInQueue(MapPointQueueType queueType, int pointId);

 private:
  QueuePointInfo* PlaceOf(MapPointQueueType queueType, int pointId);
  QueuePointInfo* GetCanShiftPointInfoInQueue(MapPointQueueType queueType, int pointId, Ref<Character>& guest);

  Ref<PointNodeParent> pointPath_;
};

}  // namespace Vantrel
