// The profile root "StorageHome": decorated rooms.
#pragma once

#include "game/sdk/storage/record.h"

namespace Vantrel {

class StorageItem : public StorageBase {
  PROFILE_RECORD(StorageItem);
  STORED(std::string, Id);
  STORED(int, Status, SaveNow);
  STORED(bool, Locked, SaveNow);
  STORED(bool, NewStatus, SaveNow);
  STORED(std::uint64_t, PendingTime, SaveNow);
};

class StorageNode : public StorageBase {
  PROFILE_RECORD(StorageNode);
  STORED(std::int64_t, Id);
  STORED(int, Status, SaveNow);
  STORED(std::string, SelectedItemId, SaveNow);
  STORED_LIST(StorageItem, Items, SaveNow);
  STORED(int, PurchasedOrder, SaveNow);
  STORED(int, EarnedExp, SaveNow);
};

class StorageRoom : public StorageBase {
  PROFILE_RECORD(StorageRoom);
  STORED(int, Id);
  STORED(bool, Unlocked, SaveNow);
  STORED(int, Level, SaveNow);
  STORED(int, Xp, SaveNow);
  STORED(bool, AllInstalled);
  STORED_MAP(std::int64_t, StorageNode, Nodes, SaveNow);
  STORED(bool, AlreadyClean, SaveNow);
  STORED(std::uint32_t, EnterTime);
  STORED(bool, AlreadyUnlockDialogue);
  STORED(int, PurchasedNodeCount);
};

class StorageHome : public StorageBase {
  PROFILE_RECORD(StorageHome);
  STORED(int, CurrentChapter);
  STORED(int, CurrentRoom);
  STORED(int, CurrentMaxUnlockRoom, SaveNow);
  STORED_MAP(int, StorageRoom, Rooms);
  STORED(int, CurrentDayTaskId, SaveNow);
  STORED(int, TovraCurrentChapter, SaveNow);
  STORED(int, TovraCurrentRoom, SaveNow);
  STORED(std::string, TovraOwnedRooms, SaveNow);
};

class StorageHomeFreeData : public StorageBase {
  PROFILE_RECORD(StorageHomeFreeData);
  STORED(int, CurrentStage, SaveNow);
  STORED(int, IsGetFreeEnergy, SaveNow);
};

class StorageShopPack : public StorageBase {
  PROFILE_RECORD(StorageShopPack);
  STORED(std::uint64_t, PackStartTimestamp, SaveNow);
  STORED(std::uint64_t, PackPurchaseTimestamp, SaveNow);
  STORED(std::uint64_t, DailyPackBuyTimestamp, SaveNow);
  STORED(std::uint64_t, StoreSaleEveryDayPopTimestamp, SaveNow);
};

}  // namespace Vantrel
