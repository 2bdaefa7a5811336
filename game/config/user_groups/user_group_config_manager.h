// The tables that differ by user group: the server's as they were last saved, else those of the game. UserGroupModel picks rows.
#pragma once

#include <string>

#include "game/config/rows/user_group_rows.h"
#include "game/config/table.h"
#include "game/framework/manager.h"

namespace Vantrel::Config::UserGroup {

struct UserGroupTables {
  DESCRIBED(UserGroupTables);
  TABLE("common", Common, CommonList);
  TABLE("game", Game, GameList);
  TABLE("adreward", AdReward, AdRewardList);
  TABLE("adtask", AdTask, AdTaskList);
  TABLE("specialoffer", SpecialOffer, SpecialOfferList);
  TABLE("dynamicdifficulty", DynamicDifficulty, DynamicDifficultyList);
  TABLE("bundle", Bundle, BundleList);
  TABLE("bundlevalentine2021", BundleValentine2021, BundleValentine2021List);
  TABLE("bundlerecall", BundleRecall, BundleRecallList);
  TABLE("privilegecard", PrivilegeCard, PrivilegeCardList);
  TABLE("bonus", Bonus, BonusList);
  TABLE("countrygroup", CountryGroup, CountryGroupList);
  TABLE("country", Country, CountryList);
};

class UserGroupConfigManager : public Manager<UserGroupConfigManager>, public UserGroupTables {
 public:
  // A text that lacks one of the tables isn't used at all: the game's own file is. When that is missing too, nothing changes.
  void InitConfig(const std::string& text);
};

}  // namespace Vantrel::Config::UserGroup
