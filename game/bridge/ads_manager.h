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

#include "game/bridge/providers.h"
#include "game/framework/manager.h"

namespace Vantrel {

class AdsManager : public Manager<AdsManager> {
 public:
  void Initialize(bool isLowPowerDevice);

  // False without a network, too.
  bool IsRewardReady() const;
  bool IsInterstitialReady() const;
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
  std::size_t RewardBufferCount() const;
  std::size_t InterstitialBufferCount() const;
  std::string InterstitialStatus() const;  // a line for each that is loaded: network | floor | weight
  std::string RewardVideoStatus() const;
  void SetTestDeviceAdvertisingIdentifiers(const std::string& adid);

  void Clear();  // hears nothing of the networks any more
};

}  // namespace Vantrel
