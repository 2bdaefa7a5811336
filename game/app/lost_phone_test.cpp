// Goods that were paid for on a phone which was lost before they came.
#include "engine/base/json.h"
#include "engine/base/json_tree.h"
#include "game/app/test_online_game.h"
#include "game/player/hotel_diamond_model.h"
#include "game/plugins/standin/test_store.h"
#include "game/store/store_model.h"

namespace Vantrel {
namespace {

constexpr std::int64_t kJuly = 1'782'993'600'000;  // no live event sells anything

TEST_F(OnlineTest, WhatWasPaidForOnALostPhoneComesOnTheFirstDayOfTheNext) {
  Features::only.clear();
  Time().SetUtc(kJuly);
  PlayOn("lost", [] {
    Agree();
    UntilHotel();
    Reach(11030);
    Wait(61);
  });
  TestStoreState store;
  for (const auto& product : ParseTree(*Folder("content/live").Read("products.json")).at("products")) {
    TestSale& sale = store.sales.emplace_back();
    sale.Product = product.at("id");
    sale.Transaction = "paid for " + sale.Product;
  }
  fs::create_directories(data + "new");
  Folder(data + "new").Write("test_store.json", ToJson(store));
  PlayOn("new", [&] {
    int diamonds = 0;
    std::map<std::string, int> brought;  // there are some in all that is sold
    const Answered paid = StoreModel::Instance().AddOnGetIPARewardCallback(
        [&](const StoreModel::Row& row, auto&) {
          const int before = std::exchange(diamonds, HotelDiamondModel::Instance().DiamondNumber());
          EXPECT_TRUE(brought.emplace(row.Product_Id, diamonds - before).second) << row.Name << " comes twice";
        },
        -1);
    Agree();
    for (double end = Time().time + 600; Time().time < end; HeadlessFrame(World::Get()))
      diamonds = HotelDiamondModel::Instance().DiamondNumber();
    for (const TestSale& sale : testStore.sales) {
      EXPECT_GT(brought[sale.Product], 0) << sale.Product;
      EXPECT_TRUE(sale.Confirmed) << sale.Product;
    }
    EXPECT_EQ(brought.size(), store.sales.size());
  });
}

}  // namespace
}  // namespace Vantrel
