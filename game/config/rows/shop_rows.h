// Rows of the game's table file, "Configs/CommonConfig/game": what is sold for money, and what comes with it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config {

// A product of the app store.
struct HotelShopConfig {
  DESCRIBED(HotelShopConfig);
  FIELD(int, Id);
  FIELD(std::string, Name);
  FIELD(std::string, Description);
  FIELD(int, Amount);  // of diamonds
  FIELD(float, Price);  // US dollars, when the store tells none
  FIELD(float, Discount);
  FIELD(std::string, Product_Id);
  FIELD(std::string, Product_Id_IOS);
  FIELD(float, Best_Deal);  // badge of its card: 1 off, 2 like, 3 hot
  FIELD(int, ProductType);  // what it delivers
  FIELD(int, PurchaseType);  // 0 is used up, 1 stays, 2 subscription; others aren't offered
  FIELD(std::string, Gems);
  FIELD(std::string, Image);
  FIELD(bool, OnSale);  // has a card
  FIELD(bool, OnMainPage);  // of the store; else on the second
  FIELD(int, LmtNum);  // a day, of a limited bundle
  FIELD(float, ShowDiscount);
};

struct HotelSpecialOfferConfig {
  DESCRIBED(HotelSpecialOfferConfig);
  FIELD(int, Id);
  FIELD(int, OfferType);  // 7: only once, so leaving is asked about
  FIELD(int, ShopItemId);
  FIELD(std::string, Group);
  FIELD(int, IsOpen);
  FIELD(int, MaxBuyCount);
  FIELD(int, StartTime);
  FIELD(int, EndTime);
  FIELD(int, Duration);
  FIELD(std::string, Title);  // text key
  FIELD(std::string, Desc);  // text key
  FIELD(std::string, Discount);  // as players read it
  FIELD(std::string, OriginPrice);
  FIELD(std::string, CurPrice);
  FIELD(int, OpenLevel);
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(std::vector<int>, RewardItemList);  // what the player gets
  FIELD(std::vector<int>, RewardItemCountList);  // how many of each
  FIELD(std::string, Icon);
  FIELD(int, Level);
  FIELD(int, OpenMoney);
};

// Offers that follow each other. The profile keeps the whole row of one that has begun: don't rename its fields.
struct SpecialOfferGroupConfig {
  DESCRIBED(SpecialOfferGroupConfig);
  FIELD(int, Id);
  FIELD(int, SpecialOfferGroup);
  FIELD(int, OfferType);  // what begins it: 1 and 2 a level, 3 fails in a map
  FIELD(int, Param1);  // that level, or that map
  FIELD(int, Param2);  // so many fails
  FIELD(std::vector<int>, BundleIds);  // offers
  FIELD(std::vector<int>, BundleIds2);  // offers of the second line
  FIELD(int, Duration);  // seconds of each offer
  FIELD(int, ResetTime);  // seconds of them all; 0: Duration
  FIELD(std::string, Group);
};

struct HotelBundleConfig {
  DESCRIBED(HotelBundleConfig);
  FIELD(int, BundleId);
  FIELD(std::string, Name);  // text key
  FIELD(std::string, Description);
  FIELD(int, ShopItemId);
  FIELD(std::string, Icon);
  FIELD(std::string, Image);
  FIELD(std::vector<int>, BundleItemList);
  FIELD(std::vector<std::uint32_t>, BundleItemCountList);  // how many of each
};

}  // namespace Vantrel::Config
