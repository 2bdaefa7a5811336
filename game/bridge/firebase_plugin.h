// Analytics, crash reports, messages to this device and links into the game. Its remote configuration: game/config/changeable_config.h
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "game/bridge/providers.h"
#include "game/plugins/measuring_services.h"

namespace Vantrel {

class FirebasePlugin : public IDataStatProvider, private FirebaseService::Listener {
 public:
  ~FirebasePlugin() override { FirebaseState::Instance().service = nullptr; }
  void Initialize() override;
  void TrackEvent(const std::string& eventId, std::int64_t secondsInUTC,
                  const std::string& info) override;  // none before it is ready
  std::string GetTrackeeID() const override { return "firebase"; }
  std::string GetTrackerUrl(const std::string&) const override { return ""; }

  void TagPlayer();  // reports name the player, and the profile this device, from the frame on in which they know each other

 private:
  void OnToken(const std::string& token) override;
  void OnMessage(const std::string& from) override;
  void OnDynamicLink(const std::string& link) override;

  std::unique_ptr<FirebaseService> service_;
  std::string token_;
  std::uint64_t taggedPlayer_ = 0;
};

}  // namespace Vantrel
