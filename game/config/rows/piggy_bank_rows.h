// Rows of the piggy bank, an event that players fill by winning and then buy. Its tables come from the server with it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config {

// Players by what they have paid: more than Min, at most Max. Amounts are US dollars, times days; they are numbers written as texts.
// A row with a PaymentAmountMin below 0 is for all others.
struct UserGroupConfig {
  DESCRIBED(UserGroupConfig);
  FIELD(std::string, AvgPaymentMax);
  FIELD(std::string, AvgPaymentMin);
  FIELD(std::string, Desc);
  FIELD(int, Id);
  FIELD(std::string, LastPaymentTimeMax);
  FIELD(std::string, LastPaymentTimeMin);
  FIELD(std::string, PaymentAmountMax);
  FIELD(std::string, PaymentAmountMin);
  FIELD(int, PiggyListId);  // their first bank
};

// One bank after the other.
struct PiggyListConfig {
  DESCRIBED(PiggyListConfig);
  FIELD(int, Id);
  FIELD(int, PiggyConfigId);  // the bank
  FIELD(int, NextPiggyId);  // row that comes then; another number: none
  FIELD(std::string, Desc1);
};

struct HotelShopConfig;

struct PiggyBankActivityConfig {
  DESCRIBED(PiggyBankActivityConfig);
  FIELD(std::string, Id);
  FIELD(std::string, Name);
  FIELD(int, UnlockLevel);  // level id
  FIELD(std::vector<int>, OpenType);
  FIELD(std::vector<int>, OpenTypeParam);
  FIELD(int, RewardBegin);  // diamonds
  FIELD(int, RewardDown);  // needed to buy it
  FIELD(int, RewardUp);  // at most
  FIELD(int, ShopItemId);
  FIELD(int, InitialDiamond);
  FIELD(float, Price);
  FIELD(std::string, CurPrice);  // when the store tells none
  FIELD(int, LiveTime);  // seconds
  FIELD(bool, IsTimeoutClear);  // one that ran out begins anew
  FIELD(std::vector<int>, RandomDropDiamond);  // for a level that is won: from, and below
  FIELD(std::string, BoxPriceDiscount);
  FIELD(std::string, IconPriceDiscount);
  FIELD(std::string, IconBox);
  FIELD(std::string, IconBoxFull);
  const HotelShopConfig* GetShopConfig() const;
};

}  // namespace Vantrel::Config
