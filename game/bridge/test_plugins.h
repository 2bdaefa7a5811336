// The bridge with services that a test answers for.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "game/bridge/sdk.h"
#include "game/resources/file_path_tools.h"
#include "game/sdk/storage/test_device.h"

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

class BridgeTest : public DeviceTest {
 protected:
  BridgeTest() {
    AddAssetSource([this](const std::string& path) -> Bytes {
      return path == "configs/commonconfig/pluginsconfig.txt" ? std::make_shared<std::string>(EncryptDecrypt::Encrypt(config))
                                                              : nullptr;
    });
    StartGame();
  }
  ~BridgeTest() override { ClearAssetSources(); }
  void Run(double seconds) {
    for (double end = Time().unscaledTime + seconds; Time().unscaledTime < end;) world->Frame(0.1);
  }

  std::string config = R"({"m_Map": {"MAX": {"AndroidRewardedPlacementsWithEcpmFloor": [{"key": "film"}],
    "AndroidInterstitialPlacementsWithEcpmFloor": [{"key": "page"}]}, "FaceBook": {}, "FireBase": {},
    "Adjust": {"appToken": "app", "events": [{"key": "purchase", "value": "bought"}, {"key": "login", "value": "in"}]}}})";
  LogCapture log;
};

}  // namespace Vantrel
