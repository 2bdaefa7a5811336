// A wall of offers: players do tasks for others and are paid in credits (AdsOnCurrencySpend).
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/node.h"
#include "game/bridge/providers.h"

namespace Vantrel {

class IronSourcePlugin : public IAdsProvider, private OfferWall::Listener {
 public:
  ~IronSourcePlugin() override;
  void Initialize() override;
  // The wall may need a moment: show_pre_callback tells within wait_request_millisecond whether it shows.
  bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) override;
  bool IsAdsReady(AD_Type) const override { return true; }
  void SpendCurrency() override;

 private:
  void OnAvailable(bool available) override;
  void OnClosed() override;
  void OnCredited(int credits) override;
  void EndRequest(bool shows);

  std::shared_ptr<OfferWall> wall_;
  Ref<Node> node_;  // tells the wall when the game is in the background
  std::string placement_;
  bool requesting_ = false;
  std::function<void(bool)> preCallback_, postCallback_;
};

}  // namespace Vantrel
