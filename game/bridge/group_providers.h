// Unused; kept as part of the fixed interface. Groups of plug-ins that are used like a single one. The only group,
// SDK::logService, is always empty.
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "game/bridge/providers.h"

namespace Vantrel {

template <class Provider>
class GroupServiceProvider {
 public:
  void AddService(std::shared_ptr<Provider> provider) {
    if (provider && std::find(all_.begin(), all_.end(), provider) == all_.end()) all_.push_back(std::move(provider));
  }
  void DisposePlugin(const std::string& pluginId) {  // disposes of all plug-ins, whatever the id, in reverse order
    for (; !all_.empty(); all_.pop_back()) all_.back()->DisposePlugin(pluginId);
  }

 protected:
  std::vector<std::shared_ptr<Provider>> all_;
};

class GroupAdsProvider : public GroupServiceProvider<IAdsProvider> {
 public:
  bool PlayAds(const AdsUnitDefine& unit) {  // with the first plug-in that can show it
    return std::any_of(all_.begin(), all_.end(), [&](auto& provider) { return provider->PlayAds(unit, ""); });
  }
  bool IsAdsReady(AD_Type type) const {
    return std::any_of(all_.begin(), all_.end(), [&](auto& provider) { return provider->IsAdsReady(type); });
  }
};

class GroupLogProvider : public GroupServiceProvider<ILogProvider> {
 public:
  void SendLog(const std::string& logFilePath) {
    for (auto& provider : all_) provider->SendLog(logFilePath);
  }
  void SendErrorReport(const PARAMErrorReport& report) {
    for (auto& provider : all_) provider->SendErrorReport(report);
  }
};

class GroupDataStatProvider : public GroupServiceProvider<IDataStatProvider> {
 public:
  void TrackEvent(const std::string& eventId, std::int64_t secondsInUTC, const std::string& info) {
    for (auto& provider : all_) provider->TrackEvent(eventId, secondsInUTC, info);
  }
  // record: a DataStatLogin or DataStatPurchase (native_messages.h) as JSON
  void TrackLogin(const std::string& record, std::int64_t secondsInUTC) {
    TrackEvent(Constants::kEventTypeLogin, secondsInUTC, record);
  }
  void TrackPurchase(const std::string& record, std::int64_t secondsInUTC) {
    TrackEvent(Constants::kEventTypePurchase, secondsInUTC, record);
  }
  void TrackLaunch(std::int64_t secondsInUTC) { TrackEvent(Constants::kEventTypeLaunch, secondsInUTC, ""); }
};

}  // namespace Vantrel
