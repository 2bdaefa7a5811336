// Shows films and interstitials, whichever network has one. Where and how often they may show: game/ads.
//
//   if (ads.IsRewardReady()) ads.PlayReward([](bool earned) { ... }, "LevelResult");
//
// Whoever lets one begin hears of its end once, in a later frame, whatever goes wrong meanwhile; music that was paused for it goes on.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/bridge/providers.h"
#include "game/framework/manager.h"

namespace Vantrel {

struct AdDispatcher {
  static void SortAdUnits(std::vector<AdsUnitDefine>& sources);  // the best first
  static std::optional<AdsUnitDefine> PickAdsUnitDefine(std::vector<AdsUnitDefine>& sources, bool removeOriginAdsUnit);
};

class AdsManager : public Manager<AdsManager> {
 public:
  void Initialize(bool isLowPowerDevice);  // which goes without networks that need much: none of today's
  void Add(const std::string& name, std::unique_ptr<IAdsProvider> network);

  // False without a network, too.
  bool IsRewardReady() const { return IsReady(AD_Type::RewardVideo); }
  bool IsInterstitialReady() const { return IsReady(AD_Type::Interstitial); }
  // False: there is none, or one is being shown already. Then nobody is called.
  bool PlayReward(std::function<void(bool earned)> ended, const std::string& placement);
  bool PlayInterstitial(std::function<void(bool shown)> ended, const std::string& placement);
  void HandleLoad(AD_Type type);  // interstitials are loaded once somebody wants them

  void ShowBanner();
  void HideBanner();
  void ShowMrec();  // a medium rectangle
  void HideMrec();
  void UpdateBannerPosition(float x, float y);
  void UpdateMRECPosition(float x, float y);
  void SetBannerWidth(float width);

  // Pages of tasks that a network pays for: AdsOnCurrencySpend tells of it, after SpendCurrency or by itself. `name` is the network's.
  bool IsOfferwallReady(const std::string& name) const;
  bool ShowOfferwall(const std::string& name, int wait_request_millisecond, std::function<void(bool shown)> show_pre_callback,
                     std::function<void(bool closed)> show_post_callback);
  void SpendCurrency();

  // ---- for developers
  std::size_t RewardBufferCount() const { return Loaded(AD_Type::RewardVideo).size(); }
  std::size_t InterstitialBufferCount() const { return Loaded(AD_Type::Interstitial).size(); }
  std::string InterstitialStatus() const { return Status(AD_Type::Interstitial); }  // a line each: network | floor | weight
  std::string RewardVideoStatus() const { return Status(AD_Type::RewardVideo); }
  void SetTestDeviceAdvertisingIdentifiers(const std::string& adid);

  void Clear();  // hears nothing of the networks any more

 private:
  using Units = std::vector<AdsUnitDefine>;
  struct Kind {
    Units ready;
    std::function<void(bool success)> ended;  // of who waits for the one that is being shown
  };
  void InitializeAllPlugins();
  const Units& Loaded(AD_Type type) const;
  bool IsReady(AD_Type type) const;
  std::string Status(AD_Type type) const;
  bool Play(AD_Type type, std::function<void(bool)> ended, const std::string& placement);
  void End(AD_Type type, bool success);
  IAdsProvider* Network(const std::string& name) const;
  void WithMediation(const std::function<void(IAdsProvider&)>& call) const;

  void OnAdsLoadFinish(const AdsUnitDefine& unit, const SDKError& error);
  void OnAdsPlayFinish(const AdsUnitDefine& unit, const SDKError& error);
  void OnAdsWatched(const AdsUnitDefine& unit);
  void OnAdsClick(const AdsUnitDefine& unit);
  void OnAdsImpression(const AdsUnitDefine& unit);

  std::map<AD_Type, Kind> kinds_;  // films and interstitials
  OrderedMap<std::string, std::unique_ptr<IAdsProvider>> networks_;
};

extern template class Manager<AdsManager>;

}  // namespace Vantrel
