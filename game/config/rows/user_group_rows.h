// Rows of "Configs/UserGroupConfig/usergroup": what players of different groups are offered. UserGroupModel picks the player's rows.
//
// UserGroup is the Id of a Common row, not the group's number; only Common itself has that. A CountryGroup of 0 is for all countries.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config::UserGroup {

struct Common {
  DESCRIBED(Common);
  FIELD(int, Id);
  FIELD(int, UserGroup);  // number: 0 unknown, 1 has paid, 2 high, 3 low, 4 no chance to pay
};

struct Game {
  DESCRIBED(Game);
  FIELD(int, Id);
  FIELD(int, UserGroup);
  FIELD(int, ReviveType);  // 1: a lost level goes on for a video
};

// A place for videos.
struct AdReward {
  DESCRIBED(AdReward);
  FIELD(int, Id);
  FIELD(int, PlaceId);  // RewardedVideoPositionEnum
  FIELD(int, UserGroup);
  FIELD(int, ShowInterval);  // seconds
  FIELD(int, LimitPerDay);  // below 0: no limit
  FIELD(std::vector<int>, Bonus);
  FIELD(std::vector<int>, BonusWeight);
  FIELD(std::vector<int>, LimitPerDayCoEffect);  // places that count with it
  FIELD(int, Arg1);
};

// Videos to watch in a row, a step each.
struct AdTask {
  DESCRIBED(AdTask);
  FIELD(int, Id);
  FIELD(int, UserGroup);
  FIELD(int, RevenueUSDCents);  // for players who have paid so much
  FIELD(std::vector<int>, IsSpecialReward);  // 1: a big one
  FIELD(std::vector<int>, WaitTime);  // seconds after the step
  FIELD(std::vector<int>, RewardIDs);  // item of the step
  FIELD(std::vector<int>, RewardNums);
};

struct SpecialOffer {
  DESCRIBED(SpecialOffer);
  FIELD(int, Id);
  FIELD(int, UserGroup);
  FIELD(int, CountryGroup);
  FIELD(float, AvgUSDCents);  // for players who pay so much a day
  FIELD(int, SpecialOfferGroup);  // of the SpecialOfferGroupConfig rows
};

// When levels become easier or harder.
struct DynamicDifficulty {
  DESCRIBED(DynamicDifficulty);
  FIELD(int, Id);
  FIELD(int, UserGroup);
  FIELD(int, RevenueUSDCents);  // for players who have paid so much
  FIELD(float, EasyAdjustDown);
  FIELD(float, EasyAdjustUp);
  FIELD(float, NormalAdjustDown);
  FIELD(float, NormalAdjustUp);
  FIELD(float, HardAdjustDown);
  FIELD(float, HardAdjustUp);
  FIELD(float, EasyRecoverUpper);
  FIELD(float, EasyRecoverLower);
  FIELD(float, NormalRecoverUpper);
  FIELD(float, NormalRecoverLower);
  FIELD(float, HardRecoverUpper);
  FIELD(float, HardRecoverLower);
  FIELD(float, FailTimes);
};

struct Bundle {
  DESCRIBED(Bundle);
  FIELD(int, Id);
  FIELD(int, BundleId);
  FIELD(int, UserGroup);
  FIELD(int, CountryGroup);
  FIELD(int, ShopItemId);
  FIELD(int, ShopItemIdDiscount);  // the same for less
  FIELD(int, MaxBuyCount);
  FIELD(std::string, Title);
  FIELD(std::string, Desc);
  FIELD(std::string, Discount);
  FIELD(std::vector<int>, RewardItemList);
  FIELD(std::vector<int>, RewardItemCountList);  // how many of each
};

struct BundleValentine2021 {
  DESCRIBED(BundleValentine2021);
  FIELD(int, Id);
  FIELD(int, BundleId);
  FIELD(int, UserGroup);
  FIELD(int, CountryGroup);
  FIELD(int, ShopItemId);
  FIELD(int, TokenCount);
  FIELD(int, BuyTimes);  // at most
};

struct BundleRecall {
  DESCRIBED(BundleRecall);
  FIELD(int, Id);
  FIELD(int, BundleId);
  FIELD(int, UserGroup);
  FIELD(int, CountryGroup);
  FIELD(int, ShopItemId);
  FIELD(std::vector<int>, ItemId);
  FIELD(std::vector<int>, ItemCount);
  FIELD(int, BuyTimes);  // at most
};

struct PrivilegeCard {
  DESCRIBED(PrivilegeCard);
  FIELD(int, Id);
  FIELD(int, BundleId);
  FIELD(int, UserGroup);
  FIELD(int, CountryGroup);
  FIELD(int, ShopIdMonthly);
  FIELD(int, ShopIdPermanent);
};

struct Bonus {
  DESCRIBED(Bonus);
  FIELD(int, Id);
  FIELD(int, Rewardid);
  FIELD(std::string, Type);
  FIELD(int, Min);
  FIELD(int, Max);
  FIELD(std::string, Image);
};

struct CountryGroup {
  DESCRIBED(CountryGroup);
  FIELD(int, Id);
  FIELD(int, GroupId);
  FIELD(std::string, Code);  // of a country
};

// New players from here stay in group 0.
struct Country {
  DESCRIBED(Country);
  FIELD(int, Id);
  FIELD(std::string, Code);
};

}  // namespace Vantrel::Config::UserGroup
