#include "game/level/session/guest_timeline.h"

#include <algorithm>
#include <numeric>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/values/random_picks.h"
#include "game/level/hotel.h"
#include "game/level/session/level_session.h"
#include "game/level/session/room_service_generator.h"

namespace Vantrel {

using Ints = std::vector<int>;
using Floats = std::vector<float>;

constexpr int kTries = 1000;  // of a draw that has to differ: then the table asks for what can't be
constexpr int kMostGuests = 300, kMostOrders = 50;  // of one guest; more is a slip in the table
constexpr float kSpawnSeconds = 2, kOrderSeconds = 8;

static int g_level = 0;  // for log lines
static Ints g_specialItems, g_specialServices;

template <class... T>
static void Complain(const T&... what) {
  LogError("level ", g_level, ": ", what...);
}

static int Bounded(int count, int most, const char* what) {
  if (count < 0 || count > most) Complain(count, " ", what);
  return std::clamp(count, 0, most);
}
static int Share(float ratio, int of) { return static_cast<int>(std::clamp(ratio, 0.0f, 10.0f) * static_cast<float>(of)); }

template <class T>
static std::vector<T> Shuffled(std::vector<T> list) {
  for (std::size_t i = 1; i < list.size(); ++i) std::swap(list[i], list[Chance().Int(0, static_cast<int>(i) + 1)]);
  return list;
}

// So many, in the exact proportions of the weights, side by side.
Ints GuestTimeline::GetListByWeight(const Ints& source, const Ints& weights, int count) {
  Ints list;
  if (source.size() != weights.size()) return Complain(source.size(), " choices have ", weights.size(), " weights"), list;
  if (source.empty() || count <= 0) return list;
  if (std::any_of(weights.begin(), weights.end(), [](int weight) { return weight < 0; }))
    return Complain("a weight is below 0"), list;
  auto sum = static_cast<float>(std::accumulate(weights.begin(), weights.end(), std::int64_t{0}));
  if (sum <= 0) return Complain("all weights are 0"), list;
  for (std::size_t i = 0; i < source.size(); ++i) {
    int left = count - static_cast<int>(list.size());
    int copies = std::min(static_cast<int>(static_cast<float>(weights[i]) / sum * static_cast<float>(count)), left);
    list.insert(list.end(), i + 1 < source.size() ? copies : left, source[i]);
  }
  return list;
}

// The first wave wants different rooms as far as it can; later nobody wants the same as the guest before.
Ints GuestTimeline::GetRoomTypeList(Ints left, int guests, int first) {
  if (first > guests || static_cast<int>(left.size()) != guests)
    return Complain(left.size(), " rooms for ", guests, " guests"), Ints();
  Ints rooms, given;
  int last = 0;
  while (!left.empty()) {
    left = Shuffled(std::move(left));
    bool isFirst = static_cast<int>(rooms.size()) < first;
    auto next = std::find_if(left.begin(), left.end(), [&](int room) {
      return isFirst ? std::find(given.begin(), given.end(), room) == given.end() : room != last;
    });
    if (next == left.end()) {
      if (isFirst && !given.empty()) {
        given.erase(given.begin());
        continue;
      }
      next = left.begin();  // nothing else is left
    }
    last = *next;
    rooms.push_back(last);
    left.erase(next);
    if (!isFirst) continue;
    given.push_back(last);
    if (static_cast<int>(rooms.size()) == first) {
      rooms = Shuffled(std::move(rooms));
      last = rooms.back();
    }
  }
  return rooms;
}

static std::vector<Ints> SpecialServices(Ints pool, int types, int guests) {
  std::vector<Ints> services(guests);
  if (static_cast<int>(pool.size()) > guests * types) return Complain("more special services than guests can have"), services;
  for (int tries = 0; !pool.empty() && tries < kTries; ++tries) {
    std::size_t i = Chance().Int(0, static_cast<int>(pool.size()));
    Ints& guest = services[Chance().Int(0, guests)];
    if (static_cast<int>(guest.size()) >= types || std::find(guest.begin(), guest.end(), pool[i]) != guest.end()) continue;
    guest.push_back(pool[i]);
    pool.erase(pool.begin() + static_cast<std::ptrdiff_t>(i));
    tries = 0;
  }
  if (!pool.empty()) Complain("one special service was to go to more guests than come");
  return services;
}

// A loose shuffle: nobody gets far from his place.
static Ints Disordered(Ints list) {
  std::vector<std::pair<int, int>> keyed;
  for (std::size_t i = 0; i < list.size(); ++i) keyed.push_back({Chance().Int(-8, 8) + 10 * static_cast<int>(i / 3), list[i]});
  std::stable_sort(keyed.begin(), keyed.end(), [](auto& a, auto& b) { return a.first < b.first; });
  for (std::size_t i = 0; i < list.size(); ++i) list[i] = keyed[i].second;
  return list;
}

// Of a group that is drawn only once, no two come one after the other while somebody else can come between them.
static Ints TwinsApart(Ints groups) {
  auto looksAlike = [](int id) {
    const Config::GuestGroupConfig* group = Config::HotelConfigManager::Instance().GetGuestGroupConfigById(id);
    return group && group->AvatarGroup.size() == 1;
  };
  for (int passes = 0; passes < 2; ++passes) {  // the second one begins where the first had nobody left
    for (auto next = groups.begin(); next != groups.end(); ++next) {
      if (next == groups.begin() || *next != *(next - 1) || !looksAlike(*next)) continue;
      auto other = std::find_if(next, groups.end(), [&](int group) { return group != *next; });
      if (other != groups.end()) std::iter_swap(next, other);
    }
    std::reverse(groups.begin(), groups.end());
  }
  return groups;
}

static Floats InRange(const Floats& range, int count) {
  Floats list;
  if (range.size() != 2 || range[0] > range[1]) return Complain("a range needs two numbers, the smaller one first"), list;
  while (static_cast<int>(list.size()) < count) list.push_back(Chance().Float(range[0], range[1]));
  return list;
}

static Floats CallTimes(int orders, float stay) {  // when each order falls due
  Floats times;
  for (int i = 0; i < orders; ++i) times.push_back(Chance().Float(1, std::max(stay, 1.0f)));
  std::sort(times.begin(), times.end());
  return times;
}

// Out of all that is to be ordered, nothing twice while there is something else.
static Ints TakeOrders(Ints& all, int count) {
  Ints orders;
  auto known = [&](int item) { return std::find(orders.begin(), orders.end(), item) != orders.end(); };
  while (static_cast<int>(orders.size()) < count && !all.empty()) {
    std::size_t i = Chance().Int(0, static_cast<int>(all.size()));
    if (known(all[i]) && !std::all_of(all.begin(), all.end(), known)) continue;
    orders.push_back(all[i]);
    all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
  }
  return orders;
}

template <class T>
static T At(const std::vector<T>& list, int i, T otherwise = {}) {
  return i < static_cast<int>(list.size()) ? list[i] : otherwise;
}

std::deque<Config::HotelTimelineConfig> GuestTimeline::CreatTimelineQueue(const Config::HotelLevelConfig& level) {
  g_level = level.LevelId;
  int guests = Bounded(level.GuestCount, kMostGuests, "guests");
  Ints rooms = GetRoomTypeList(GetListByWeight(level.RoomType, level.RoomTypeWeight, guests), guests, level.GuestGroupFirst);
  if (TheHotel().level) TheHotel().level->SetGuestRoomTypeList(rooms);
  int areas = static_cast<int>(level.SpecialServiceArea.size());
  std::vector<Ints> special(guests);
  if (areas && level.SpecialServiceRatio != 0)
    special = SpecialServices(
        GetListByWeight(level.SpecialServiceArea, level.SpecialServiceWeight, Share(level.SpecialServiceRatio, guests * areas)),
        areas, guests);
  Ints vending(guests);
  std::fill_n(vending.begin(), std::min(Share(level.VendingRatio, guests), guests), level.VendingTools);
  vending = Shuffled(std::move(vending));
  Ints counts = level.RoomOrderCount;
  if (static_cast<int>(counts.size()) != guests) Complain(counts.size(), " counts of orders for ", guests, " guests");
  counts.resize(guests);
  for (int& count : counts) count = Bounded(count, kMostOrders, "orders of one guest");
  counts = Disordered(std::move(counts));
  Ints orders = GetListByWeight(level.RoomServiceItems, level.RoomServiceWeight, std::accumulate(counts.begin(), counts.end(), 0));
  RoomServiceGenerator::Instance().SetAllRoomServices(orders);
  Floats stays = InRange(level.RoomStayTime, guests);
  Ints groups = TwinsApart(Shuffled(GetListByWeight(level.GuestTypeGroup, level.GuestTypeGroupWeight, guests)));
  Ints games = level.SlotCount;
  games.resize(std::max<std::size_t>(games.size(), guests));
  games = Disordered(std::move(games));
  if (static_cast<int>(level.GuestTimeline.size()) < guests) Complain("GuestTimeline has fewer times than guests come");

  std::deque<Config::HotelTimelineConfig> queue;
  for (int i = 0; i < guests; ++i) {
    Config::HotelTimelineConfig& row = queue.emplace_back();
    row.Id = i + 1;
    row.LevelId = level.LevelId;
    row.SpawnInterval = At(level.GuestTimeline, i, kSpawnSeconds);
    row.RoomType = At(rooms, i, At(level.RoomType, 0));
    row.SpecialService = special[i];
    row.RoomStayTime = At(stays, i, kOrderSeconds);
    row.RoomService = TakeOrders(orders, At(counts, i));
    row.RoomServiceInterval = CallTimes(static_cast<int>(row.RoomService.size()), row.RoomStayTime);
    row.PatiencePhase = 3;
    row.GroupId = At(groups, i, At(level.GuestTypeGroup, 0));
    row.SlotCount = games[i];
    row.VendingTools = vending[i];
  }
  return queue;
}

// ---- special guests

std::vector<Config::SpecialTimelineConfig> GuestTimeline::CreatSpecialTimelineList(int levelId) {
  g_level = levelId;
  g_specialItems.clear();
  g_specialServices.clear();
  std::vector<Config::SpecialTimelineConfig> list;
  for (const Config::SpecialGuestConfig& guest : Config::HotelConfigManager::Instance().GetSpecialGuestConfigs(levelId)) {
    Config::SpecialTimelineConfig& row = list.emplace_back();
    row.Id = levelId - levelId % 1000 + static_cast<int>(list.size());
    row.LevelId = levelId;
    row.Spawn = guest.Spawn;
    row.Destination = guest.Destination;
    row.OrderCount = Bounded(guest.OrderCount, kMostOrders, "orders of a special guest");
    row.GroupId = guest.GuestGroup;
    row.GuestAction = guest.GuestAction;
    row.GuestType = guest.GuestType;
    row.WaitTime = At(InRange(guest.WaitTime, 1), 0, kOrderSeconds);
    row.OrderInterval = InRange(guest.OrderInterval, row.OrderCount);
    if (row.OrderInterval.empty()) row.OrderInterval.assign(row.OrderCount, kOrderSeconds);
    else row.OrderInterval[0] = row.WaitTime;
    g_specialItems.insert(g_specialItems.end(), guest.OrderItems.begin(), guest.OrderItems.end());
    g_specialServices.insert(g_specialServices.end(), guest.OrderService.begin(), guest.OrderService.end());

    Ints pool = guest.OrderItems, weights = guest.ItemsWeight;
    pool.insert(pool.end(), guest.OrderService.begin(), guest.OrderService.end());
    if (guest.OrderRule == 2 && pool.size() == weights.size()) {  // services first
      auto items = static_cast<std::ptrdiff_t>(guest.OrderItems.size());
      std::rotate(pool.begin(), pool.begin() + items, pool.end());
      std::rotate(weights.begin(), weights.begin() + items, weights.end());
    }
    row.OrderList = GetListByWeight(pool, weights, row.OrderCount);
    if (guest.OrderRule == 0) row.OrderList = Shuffled(std::move(row.OrderList));
  }
  return list;
}

SpecialOrderType GuestTimeline::GetSpecialOrderTypeById(int orderId) {
  auto has = [=](const Ints& list) { return std::find(list.begin(), list.end(), orderId) != list.end(); };
  return has(g_specialItems)      ? SpecialOrderType::ItemOrder
         : has(g_specialServices) ? SpecialOrderType::ServiceOrder
                                  : SpecialOrderType::None;
}

}  // namespace Vantrel
