#include "game/player/hotel_coin_model.h"

#include "game/config/hotel_config_manager.h"
#include "game/framework/event_names.h"
#include "game/framework/events.h"
#include "game/player/amounts.h"
#include "game/player/common_sprites.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/session/client_mgr.h"

namespace Vantrel {

static StorageDictionary<int, StorageHotelCoin>& Coins() {
  return StorageManager::Instance().GetStorage<StorageHotel>().CoinData();
}
static int PresentWorld() { return ClientMgr::Instance().CurWorldId(); }

int HotelCoinModel::CoinNumber() const { return CoinNumberByWorldId(PresentWorld()); }
bool HotelCoinModel::AddCoin(int count, const Reason& reason, bool raise) {
  return AddCoinByWorldId(PresentWorld(), count, reason, raise);
}
bool HotelCoinModel::CostCoin(int count, const Reason& reason) { return CostCoinByWorldId(PresentWorld(), count, reason); }
bool HotelCoinModel::SetCoin(int count) { return SetCoinByWorldId(PresentWorld(), count); }

int HotelCoinModel::CoinNumberByWorldId(int worldId) const {
  if (worldId < 1) return -1;
  const StorageHotelCoin* coins = Coins().Find(worldId);
  return coins ? coins->GetValue() : 0;
}

bool HotelCoinModel::SetCoinByWorldId(int worldId, int count, bool raise) {
  if (worldId < 1) return false;
  count = std::max(0, count);
  const int change = count - CoinNumberByWorldId(worldId);
  Coins().At(worldId).SetValue(count);
  if (raise) Send(EventEnum::CHANGE_GOLD, worldId, count, change);
  return true;
}

bool HotelCoinModel::AddCoinByWorldId(int worldId, int count, const Reason& reason, bool raise) {
  if (worldId < 1 || count < 1) return false;
  SetCoinByWorldId(worldId, Sum(CoinNumberByWorldId(worldId), count), raise);
  HotelBI::SendItemChangeEvent(Cat("Coin_", worldId), count, CoinNumberByWorldId(worldId), reason);
  return true;
}

bool HotelCoinModel::CostCoinByWorldId(int worldId, int count, const Reason& reason) {
  if (worldId < 1 || count < 1 || CoinNumberByWorldId(worldId) < count) return false;
  SetCoinByWorldId(worldId, CoinNumberByWorldId(worldId) - count);
  if (!reason) return true;
  Reason told = reason;  // the world comes first; what was there moves up
  if (!told.data2.empty()) told.data3 = told.data2;
  if (!told.data1.empty()) told.data2 = told.data1;
  told.data1 = Cat(worldId);
  HotelBI::SendItemChangeEvent("Coin", -std::int64_t{count}, CoinNumberByWorldId(worldId), told);
  return true;
}

CurrencyType HotelCoinModel::GetCurrWorldCoinEmenuType(int worldId) const {
  if (worldId == 0) worldId = PresentWorld();
  return worldId >= 0 && worldId <= 3 ? static_cast<CurrencyType>(worldId) : CurrencyType::WORLD1_COIN;
}

Picture HotelCoinModel::GetCoinSprite(int worldId, CoinSpriteType kind) const {
  const auto* world = Config::HotelConfigManager::Instance().WorldConfigDic.Find(worldId ? worldId : PresentWorld());
  if (!world) return {};
  using enum CoinSpriteType;
  switch (kind) {
    case LevelWinCoin: return HotelUtils::GetCommonSprite((*world)->LevelWinCoinImage);
    case UpgradeCoin: return HotelUtils::GetCommonSprite((*world)->UpgradeCoinIconImage);
    case CheckInCoin: return HotelUtils::GetCommonSprite((*world)->upgradeCoinIconImage1);
    case CheckOutCoin: return HotelUtils::GetCommonSprite((*world)->upgradeCoinIconImage2);
    default: return HotelUtils::GetCommonSprite((*world)->LevelTopCoinImage);
  }
}

template class Manager<HotelCoinModel>;

}  // namespace Vantrel
