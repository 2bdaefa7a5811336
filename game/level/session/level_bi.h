// What is reported of a level, and what is counted of each.
#pragma once

#include <memory>
#include <string>

#include "game/framework/manager.h"

namespace VantrelSDK::Network::API::Protocol {
class BiEventBrightvale_LevelInfo;
}

namespace Vantrel {

class GameBIManager : public Manager<GameBIManager> {
 public:
  std::shared_ptr<VantrelSDK::Network::API::Protocol::BiEventBrightvale_LevelInfo> LevelInfo;  // of the level that is played
  void EnterLevel(int levelId, bool isRetry);
  // Once in a player's life; false: it was sent before.
  bool SendOneTimeBI(int eventType, const std::string& data1 = "", bool isAuto = false);
  static void SendLevelPassed(int levelId);                          // some early ones have an event of their own
  void InitImmediately() override;
};

struct GameHelper {
  static int GetLevelEnterTime(int levelId);
  static void AddLevelEnterTime(int levelId, int count);
  static int GetLevelFailureCount(int levelId);
  static void AddLevelFailureCount(int levelId, int count);
};

struct GameStaticMemberManager {
  static inline bool IsRetryUINow = false;  // the next entry is another try
};

}  // namespace Vantrel
