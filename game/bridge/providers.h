// What the plug-ins of the bridge have in common: a plug-in drives one service outside of the game, and the game asks for what it does
// without knowing whose service it is.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

ENUM(AD_Type, Unknown, Interstitial, RewardVideo, CrossPromotion, Banner, OfferWall, Mrec, Count);
enum class AD_Event_Type { Impression, Click };

// How an operation of a plug-in has ended.
struct SDKError {
  int err = 0;           // one of Constants::kError...
  int channelErrno = 0;  // the service's own number
  std::string errmsg;
};

struct UserInfo {
  std::string userId, userName, userToken, email;
  int status = 0;  // one of Constants::kLoginStatus...
  std::vector<int> userPermissions;
  std::string appleIdentityToken, appleAuthorizationCode;
};

}  // namespace Vantrel
