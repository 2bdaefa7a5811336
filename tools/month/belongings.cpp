#include "tools/month/belongings.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/date.h"
#include "engine/base/text.h"
#include "game/bi/neighbours.h"
#include "game/player/hotel_item_model.h"
#include "game/plugins/standin/test_store.h"
#include "game/sdk/storage/profile_events.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/store/store_model.h"

namespace Vantrel {

static StorageHotel& Hotel() { return StorageManager::Instance().GetStorage<StorageHotel>(); }

// Counted by when they end, and what has ended by what time it is: so nothing but a fault makes it less.
static std::string HoursOf(eBoosterType booster) { return Cat("hours of ", NameOf(booster)); }
static std::int64_t EndOf(std::int64_t end) { return std::max(end, Time().UtcMillis() - Time().wrongBy) / kMinute; }

static std::string NameOf(const std::string& item, std::int64_t amount, const Reason& reason) {
  if (item == "BOOST") return Cat("item ", reason.boostId);
  if (item == "Boost") return HoursOf(HotelItemModel::Instance().GetItemTypeById(reason.boostId));
  if (item == "EnergyInfinite") return HoursOf(eBoosterType::EnergyInfinite);
  return item == "Coin" && amount < 0 ? Cat("Coin_", reason.data1) : item;
}

// Other things may also come without a word, as in lessons.
static bool IsMoney(const std::string& thing) { return thing == "Diamond" || thing.starts_with("Coin_"); }

Belongings::Things Belongings::Now() {
  Things things{{"Diamond", Hotel().DiamondData().GetValue()}, {"outfits", Hotel().FashionData().Fashions().size()}};
  for (const auto& [world, coins] : Hotel().CoinData().items()) things[Cat("Coin_", world)] = coins->GetValue();
  for (const auto& [item, count] : Hotel().ItemData().items()) things[Cat("item ", item)] = count;
  for (auto booster : {eBoosterType::InfinityFlyShoes, eBoosterType::InfinitySandglass, eBoosterType::InfinityDoublecoins})
    things[HoursOf(booster)] = EndOf(Hotel().InfinityBoosts().Get(static_cast<int>(booster)));
  things[HoursOf(eBoosterType::EnergyInfinite)] = EndOf(Hotel().UnlimitEnergyEndUTCTimeInSeconds() * kSecond);
  for (std::size_t i = 0; i < Hotel().Maps().size(); ++i) {
    const StorageHotelMap& map = Hotel().Maps()[i];
    things[Cat("level in hotel ", map.MapId())] = map.LevelId();
    std::int64_t& upgrades = things[Cat("upgrades in hotel ", map.MapId())];
    for (std::size_t u = 0; u < map.Upgrades().size(); ++u) upgrades += map.Upgrades()[u].Level();
  }
  return things;
}

// The profile is another one: as the killed game has left it, or the server's. What was paid out since is paid again.
void Belongings::BeginAnew() {
  changes_.clear();
  for (const TestSale& sale : testStore.sales)
    if (!sale.Confirmed && !Hotel().DeliveredPayments().ContainsKey(sale.Transaction)) paidOut_.erase(sale.Transaction);
}

void Belongings::Begin() {
  if (!kept_.empty()) before_ = std::exchange(kept_, {});
  BeginAnew();
  listening_.Clear();
  listening_ += TheReportNeighbours().countItem.Answer([this](auto& item, auto amount, auto now, auto& reason) {
    changes_[NameOf(item, amount, reason)] += item == "Boost"            ? (now - amount) / kMinute
                                              : item == "EnergyInfinite" ? amount / kMinute
                                                                         : amount;
  });
  listening_ += StoreModel::Instance().AddOnGetIPARewardCallback([this](auto&, auto& payment) { ++paidOut_[payment]; }, -1);
  listening_ += EventManager::Instance().Hear<ProfileReplacedEvent>([this](auto&) { BeginAnew(); });
}

std::string Belongings::Keep() {
  const std::string wrong = Wrong();
  kept_.push_back(Now());
  return wrong.empty() ? WronglyPaid() : wrong;
}

std::string Belongings::Wrong() const {
  const Things now = Now();
  std::string wrong;
  for (const Things& before : before_) {
    wrong.clear();
    Things expected = before;
    for (const auto& [thing, change] : changes_)
      if (now.contains(thing)) expected[thing] += change;
    for (const auto& [thing, count] : expected) {
      const auto found = now.find(thing);
      const std::int64_t has = found == now.end() ? 0 : found->second;
      if (has < count || (has > count && IsMoney(thing) && !before.empty()))
        wrong += Cat(" ", has, " instead of ", count, " ", thing, ";");
    }
    if (wrong.empty()) return "";
  }
  return "he has" + wrong;
}

std::string Belongings::WronglyPaid() const {
  for (const TestSale& sale : testStore.sales) {
    const auto found = paidOut_.find(sale.Transaction);
    const int times = found == paidOut_.end() ? 0 : found->second;
    if (times > 1 || (sale.Confirmed && times == 0)) return Cat("the goods of ", sale.Product, " came ", times, " times");
  }
  return "";
}

}  // namespace Vantrel
