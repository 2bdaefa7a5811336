#include "game/sdk/base/configuration_controller.h"

#include "build_settings.h"
#include "engine/base/build.h"

namespace Vantrel {

ConfigurationController& ConfigurationController::Instance() {
  using namespace BuildSettings;
  static ConfigurationController settings = {.version = kShipping ? VersionStatus::RELEASE : VersionStatus::DEBUG,
                                             .APIServerURL = kShipping ? kApiServer : kApiServerTest,
                                             .APIServerSecret = kShipping ? kApiSecret : kApiSecretTest,
                                             .ResServerURL = kShipping ? kResServer : kResServerTest,
                                             .UPDATE_URL = kStoreUrl,
                                             .PrivacyPolicyURL = kPrivacyUrl,
                                             .FacebookPicturesURL = kShipping ? kFacebookPictures : ""};
  return settings;
}

}  // namespace Vantrel
