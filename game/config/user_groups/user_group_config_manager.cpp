#include "game/config/user_groups/user_group_config_manager.h"

#include "game/config/events/event_tables.h"

namespace Vantrel::Config::UserGroup {

void UserGroupConfigManager::InitConfig(const std::string& text) {
  ReadEventTables<UserGroupTables>(*this, text, "Configs/UserGroupConfig/usergroup");
}

}  // namespace Vantrel::Config::UserGroup
