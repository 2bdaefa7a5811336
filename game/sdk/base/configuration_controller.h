// Which servers this build talks to, and as whom. The values come from cmake/Settings.cmake; none lies in a file of the app.
#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

ENUM(VersionStatus, RELEASE, DEBUG, LOCAL);  // all but RELEASE use the test servers

struct ConfigurationController {
  static ConfigurationController& Instance();
  VersionStatus version;
  std::string APIServerURL, APIServerSecret;  // of the game's server; the paths of its commands begin with "/"
  int APIServerTimeout = 15;                  // seconds
  std::string APIConfigClassName;             // the only extension of the commands; "": all
  std::string ResServerURL;                   // ends with "/"
  bool SocketIOEnabled = false;
  std::string UPDATE_URL, PrivacyPolicyURL;
  std::string FacebookPicturesURL;  // of people: /ID/picture behind it; "": the game's server has those of test accounts
  // What the social login asks for.
  bool kUserPermissionLoginToken = true, kUserPermissionBasicInfo = true, kUserPermissionPublish = false,
       kUserPermissionFriendList = true;
};

}  // namespace Vantrel
