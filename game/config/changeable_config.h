// Tables and switches that can be changed from outside without a new version of the game. They are asked for at each start; until
// an answer comes, and when none does, the last one counts.
//
// On a desktop the answers come from "remote_config.json" in the player's data folder, an object of texts by key; without the
// file there is a service that has nothing to say.
#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "game/framework/manager.h"

namespace Vantrel {

class ChangeableConfig : public Manager<ChangeableConfig> {
 public:
  void InitImmediately() override;
  void FetchDataAsync(bool fetchImmediately);
  bool HasNewRemoteData() const { return m_hasNewRemoteData; }  // a fetch has succeeded in this run

  // Gives the remote text for the key, or `value`, which answers for the key from now on while there is none.
  std::string AddChangeableConfig(const std::string& key, const std::string& value);
  std::string GetRemoteStringValue(const std::string& key);

  // The group of players that tries something out; "" when the player is in none.
  std::string GetGroups() const;
  void SetGroupId(const std::string& groupId);
  bool IsTargetPlayer() const;

 private:
  std::string Remote(const std::string& key) const;
  engine::OrderedMap<std::string, std::string> remote_, defaults;
  std::string m_groupId;
  bool m_isTarget = false, m_hasNewRemoteData = false;
};

}  // namespace Vantrel
