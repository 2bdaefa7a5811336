// The bridge with services that a test answers for.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/net/http.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/world.h"
#include "game/bridge/sdk.h"
#include "game/resources/file_path_tools.h"
#include "game/sdk/storage/storage_manager.h"

namespace Vantrel {

// Sets a pointer for as long as it lives.
template <class T>
class Replaced {
 public:
  Replaced(T& place, T value) : place_(place), before_(std::exchange(place, value)) {}
  ~Replaced() { place_ = before_; }

 private:
  T& place_;
  T before_;
};

class BridgeTest : public testing::Test {
 protected:
  BridgeTest() {
    Time() = Clock();
    ThePreferences().DeleteAll();
    NetworkState = [] { return Network::Local; };
    AddAssetSource([this](const std::string& path) -> Bytes {
      return path == "configs/commonconfig/pluginsconfig.txt" ? std::make_shared<std::string>(EncryptDecrypt::Encrypt(config))
                                                              : nullptr;
    });
    Restart();
  }
  ~BridgeTest() override {
    ClearAssetSources();
    ThePreferences().DeleteAll();
    NetworkState = network_;
  }
  void Restart() {  // the game, on the same device
    world.reset();
    world = std::make_unique<World>();
    StorageManager::Instance().Init();
  }
  void Run(double seconds) {
    for (double end = Time().unscaledTime + seconds; Time().unscaledTime < end;) world->Frame(0.1);
  }

  std::string config = R"({"m_Map": {"MAX": {"AndroidRewardedPlacementsWithEcpmFloor": [{"key": "film"}],
    "AndroidInterstitialPlacementsWithEcpmFloor": [{"key": "page"}]}, "FaceBook": {}, "FireBase": {},
    "Adjust": {"appToken": "app", "events": [{"key": "purchase", "value": "bought"}, {"key": "login", "value": "in"}]}}})";
  LogCapture log;
  Http http;
  std::unique_ptr<World> world;

 private:
  Network (*network_)() = NetworkState;
};

}  // namespace Vantrel
