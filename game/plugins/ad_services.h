// What the game needs of those who pay for being seen: a mediation that has films, interstitials and banners of many networks, and a
// wall of offers. Everything happens on the main loop, and nothing is answered inside the call that asks for it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

ENUM(AD_Type, Unknown, Interstitial, RewardVideo, CrossPromotion, Banner, OfferWall, Mrec, Count);

// Of a unit, in this order: loaded, displayed, perhaps clicked, rewarded (only a film that was seen to its end), hidden.
ENUM(AdReport, Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Rewarded, Hidden);

class AdMediation {
 public:
  class Listener {
   public:
    virtual void OnInitialized() = 0;
    virtual void OnAd(AD_Type type, AdReport report) = 0;

   protected:
    ~Listener() = default;
  };
  virtual ~AdMediation() = default;  // tells nobody anything any more

  virtual void Initialize(const std::string& sdkKey, Listener& listener) = 0;
  // A unit is the mediation's own name for a place in this game.
  virtual void Load(AD_Type type, const std::string& unit) = 0;  // a banner or rectangle is there from then on, unseen
  virtual bool IsReady(AD_Type type, const std::string& unit) const = 0;
  virtual void Show(AD_Type type, const std::string& unit, const std::string& placement) = 0;
  virtual void Hide(AD_Type, const std::string& /*unit*/) {}
  virtual void Move(AD_Type, const std::string& /*unit*/, float /*x*/, float /*y*/) {}
  virtual void SetWidth(const std::string& /*unit*/, float /*width*/) {}
  virtual void SetTestDevice(const std::string& /*advertisingId*/) {}
};

class OfferWall {
 public:
  class Listener {
   public:
    virtual void OnAvailable(bool available) = 0;
    virtual void OnClosed() = 0;
    virtual void OnCredited(int credits) = 0;

   protected:
    ~Listener() = default;
  };
  virtual ~OfferWall() = default;

  virtual void Initialize(const std::string& appKey, Listener& listener) = 0;
  virtual bool IsAvailable() const = 0;
  virtual void Show(const std::string& placement) = 0;
  virtual void AskCredits() = 0;  // that were earned and not told yet
  virtual void OnPause(bool pause) = 0;
};

// Set by the library of the platform that the build is for; nullptr: there is none.
inline std::unique_ptr<AdMediation> (*makeAdMediation)() = nullptr;
inline std::unique_ptr<OfferWall> (*makeOfferWall)() = nullptr;

}  // namespace Vantrel
