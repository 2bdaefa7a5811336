// An offer to this player: one bundle after the other, each on sale for a while. A kind of offer says when the next one comes:
//
//   HotelStarterPack         once in a player's life
//   HotelLevelSpecialOffer   with each level that is won while nothing is on sale
//   HotelFailedSpecialOffer  when levels are too hard, but not within half an hour; what it holds depends on why they are
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/scene/node.h"
#include "game/config/rows/shop_rows.h"
#include "game/framework/events.h"

namespace Vantrel {
using namespace engine;

class StorageHotelSpecialOffer;

namespace EventEnum {
EVENT(HOTEL_SPECIALOFFER_UPDATE, int);  // offer id: its bundle may be on sale, or no longer
EVENT(HOTEL_SPECIALOFFER_PAY, int);     // offer id
EVENT(HOTEL_SPECIALOFFER_CLOSEALL);     // something was paid that belongs to no offer any more
}  // namespace EventEnum

ENUM(eSpecialOfferType, None, StarterPack, LevelPack, Failed);
ENUM(eFailedReason, Coin,  // for the next upgrade
     Other);

class BaseHotelSpecialOffer {
 public:
  using Bundle = Config::HotelSpecialOfferConfig;
  using Bundles = std::vector<const Bundle*>;

  BaseHotelSpecialOffer(Config::SpecialOfferGroupConfig row, std::shared_ptr<StorageHotelSpecialOffer> record);
  virtual ~BaseHotelSpecialOffer() = default;
  void Init();

  int ID() const { return row_.Id; }
  eSpecialOfferType OfferType() const { return eSpecialOfferType(row_.OfferType); }
  int Param1() const { return row_.Param1; }
  int Param2() const { return row_.Param2; }
  const Bundles& Cfgs() const { return bundles_; }
  int Idx() const;
  const std::vector<int>& GotIDS() const;  // shop rows

  // ---- what is on sale. Times are the device's, in ms since 1970; remaining ones fall below 0.
  const Bundle* SpecialOfferCfg() const { return GetCurConfig(); }  // nullptr: there is none
  virtual const Bundle* GetCurConfig() const;
  std::string GetCurrentPrice() const;
  bool IsActive() const { return isActive_; }  // it can be bought
  std::int64_t BeginTime() const;
  std::int64_t BundleBeginTime() const;
  std::int64_t BundleEndTime() const { return BundleBeginTime() + row_.Duration * kSecond; }
  std::int64_t CurRemainingTime() const;  // of the bundle
  std::int64_t RemainingTime() const;     // of the whole offer
  std::int64_t TimeToBuy() const { return std::min(CurRemainingTime(), RemainingTime()); }
  bool IsEnd() const { return RemainingTime() < 0; }
  bool WillPop = false;  // its window is to open by itself

  // ---- what happens to it
  void UpdateState();
  void SetActive(bool active);
  bool StartBundle();  // the present one goes on sale, from now on
  bool HasNextBundle() const { return Idx() < static_cast<int>(bundles_.size()) - 1; }
  bool MoveNext();
  bool CurrentIsBuy() const;
  void PurchasedSuccessfully(int shopID);
  void Timeout();  // of the bundle
  void Over();     // all of it

  // ---- seen
  bool ShowUI(bool isAuto = false) const;  // isAuto: by itself, not by a tap. False: it can't open
  Ref<Node> CreateButton(const Ref<Node>& parent) const;

 protected:
  static constexpr std::int64_t kSecond = 1000;
  virtual void OnPurchasedSuccessfully() {}
  virtual void OnTimeout() {}
  bool IsSoldOut() const;
  static Bundles Find(const std::vector<int>& ids);  // those that the tables have

  const Config::SpecialOfferGroupConfig row_;
  const std::shared_ptr<StorageHotelSpecialOffer> record_;

 private:
  std::int64_t EndTime() const;
  const Bundles bundles_;
  bool isActive_ = false;
};

class HotelStarterPack : public BaseHotelSpecialOffer {
  using BaseHotelSpecialOffer::BaseHotelSpecialOffer;
  void OnPurchasedSuccessfully() override;
};

class HotelLevelSpecialOffer : public BaseHotelSpecialOffer {
 public:
  using BaseHotelSpecialOffer::BaseHotelSpecialOffer;
  void StartNextBundle();
};

class HotelFailedSpecialOffer : public BaseHotelSpecialOffer {
 public:
  HotelFailedSpecialOffer(Config::SpecialOfferGroupConfig row, std::shared_ptr<StorageHotelSpecialOffer> record);
  const Bundle* GetCurConfig() const override;
  bool CheckRestart(eFailedReason reason);  // true: it sees to this failure, also by waiting
  eFailedReason Reason() const;
  std::int64_t WaitTime() const { return waitTime_; }

 private:
  void OnPurchasedSuccessfully() override { waitTime_ = 0; }
  void OnTimeout() override;
  const Bundles coinBundles_;  // for who lacks coins
  std::int64_t waitTime_;      // it doesn't come again before
};

}  // namespace Vantrel
