// What the game needs of those who tell where players come from, and of those who remember, announce and count for it. Everything
// happens on the main loop, and nothing is answered inside the call that asks for it.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

// ---- which advertisement has brought the player
struct Attribution {
  std::string trackerToken, trackerName, network, campaign, adGroup, creative, clickLabel, adid;
};

class AttributionService {
 public:
  struct Event {
    std::string token;
    std::vector<std::pair<std::string, std::string>> partnerParameters;
    std::optional<double> revenue;  // of a purchase
    std::string currency, transactionId;
  };
  virtual ~AttributionService() = default;  // tells nobody anything any more

  // It sends nothing in the first ten seconds, nor while the game is in the background.
  virtual void Start(const std::string& appToken, std::function<void(const Attribution& attribution)> onAttribution) = 0;
  virtual void TrackEvent(const Event& event) = 0;
  virtual void AddSessionPartnerParameter(const std::string& key, const std::string& value) = 0;
  virtual void AddSessionCallbackParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetPushToken(const std::string& token) = 0;
  virtual std::string Adid() const = 0;
  virtual std::string AdvertisingId() const = 0;
};

// ---- remote configuration, messages, links, analytics and crash reports
ENUM(DependencyStatus, Available, UnavailableDisabled, UnavailableInvalid, UnavilableMissing, UnavailablePermission,
     UnavailableUpdaterequired, UnavailableUpdating, UnavailableOther);
ENUM(FetchStatus, Success, Throttled, Failure, Pending);
class FirebaseService {
 public:
  class Listener {
   public:
    virtual void OnToken(const std::string& token) = 0;  // by which messages reach this device: a secret
    virtual void OnMessage(const std::string& from) = 0;
    virtual void OnDynamicLink(const std::string& link) = 0;

   protected:
    ~Listener() = default;
  };
  virtual ~FirebaseService() = default;  // tells nobody anything any more

  virtual void CheckDependencies(std::function<void(DependencyStatus)> done) = 0;
  virtual void Listen(Listener& listener) = 0;

  virtual void Fetch(int cacheSeconds, std::function<void(FetchStatus)> done) = 0;  // younger values aren't asked for again
  virtual void Activate(std::function<void()> done) = 0;  // what was fetched counts from then on, also in later runs
  virtual std::string Value(const std::string& key) const = 0;  // "": there is none
  virtual std::vector<std::string> Keys() const = 0;  // of all values that there are

  virtual void SetUserId(const std::string& playerId) = 0;
  virtual void LogEvent(const std::string& name, const std::string& parameter = "") = 0;
  virtual void ReportCrash(const std::string& type, const std::string& text) = 0;
};

// Whoever needs it before the bridge is there, such as the tables, asks here.
struct FirebaseState {
  static FirebaseState& Instance() {
    static FirebaseState state;
    return state;
  }
  FirebaseService* service = nullptr;  // once it is ready
  bool Initialized() const { return service; }
};

// ---- links by which the system has opened the game
struct AppLink {
  std::string Uri, RawQueryString;  // the second without "?"
};
class AppLinks {
 public:
  virtual ~AppLinks() = default;  // tells nobody anything any more
  virtual void Listen(std::function<void(const AppLink& link)> onLinkActivated) = 0;
};

// Set by the library of the platform that the build is for; nullptr: there is none.
inline std::unique_ptr<AttributionService> (*makeAttributionService)() = nullptr;
inline std::unique_ptr<FirebaseService> (*makeFirebaseService)() = nullptr;
inline std::unique_ptr<AppLinks> (*makeAppLinks)() = nullptr;

}  // namespace Vantrel
