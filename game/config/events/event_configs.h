// Tables of live events, a reader for each. The text comes from the server with the event; most have a file of the game as well,
// which is used when that text is empty or lacks a table.
//
//   ValentineConfigManager::Instance().InitConfig(activity.config);
//   if (valentine.ValentineBaseList.empty()) ...   // not configured
#pragma once

#include <string>
#include <vector>

#include "game/config/rows/activity_rows.h"
#include "game/config/rows/user_group_rows.h"
#include "game/config/table.h"
#include "game/framework/manager.h"

namespace Vantrel::Config {

struct PrivilegeCardTables {
  DESCRIBED(PrivilegeCardTables);
  TABLE("privilegecardbase", PrivilegeCardBase, PrivilegeCardBaseList);
};
class PrivilegeCardConfigManager : public Manager<PrivilegeCardConfigManager>, public PrivilegeCardTables {
 public:
  void InitConfig(const std::string& text = "");
};

struct RecallTables {
  DESCRIBED(RecallTables);
  TABLE("recallbase", RecallBase, RecallBaseList);
  TABLE("recalllogin", RecallLogin, RecallLoginList);
  TABLE("recalltask", RecallTask, RecallTaskList);
};
class RecallConfigManager : public Manager<RecallConfigManager>, public RecallTables {
 public:
  void InitConfig(const std::string& text = "");
};

struct ValentineTables {
  DESCRIBED(ValentineTables);
  TABLE("valentinebase", ValentineBase, ValentineBaseList);
};
class ValentineConfigManager : public Manager<ValentineConfigManager>, public ValentineTables {
 public:
  void InitConfig(const std::string& text);
};

struct WinStreakTables {
  DESCRIBED(WinStreakTables);
  TABLE("winstreakbase", WinStreakBase, WinStreakBaseList);
  TABLE("winstreakconfig", WinStreakConfig, WinStreakConfigList);
  TABLE("winstreakbonus", WinStreakBonus, WinStreakBonusList);
};
class WinStreakConfigManager : public Manager<WinStreakConfigManager>, public WinStreakTables {
 public:
  void InitConfig(const std::string& text);  // one that lacks a table is used all the same
};

struct LevelRushTables {
  DESCRIBED(LevelRushTables);
  TABLE("levelrush", LevelRushConfig, Cfgs);
  TABLE("levelrushtask", LevelRushTaskConfig, TaskCfgs);
};
struct LevelRushConfigData : LevelRushTables {  // made anew each time the event's text arrives
  explicit LevelRushConfigData(const std::string& text);
  bool IsDataOK() const { return !Cfgs.empty() && !TaskCfgs.empty(); }
};

struct ChristmasTables {
  DESCRIBED(ChristmasTables);
  TABLE("bonusconfig", ChristmasBonusConfig, Bonuses);
  TABLE("eventconfig", ChristmasEventConfig, Events);
  TABLE("bundleconfig", UserGroup::Bundle, Bundles);
};
class ChristmasActivityConfigManager : public Manager<ChristmasActivityConfigManager>, private ChristmasTables {
 public:
  void InitConfigs(const std::string& text);
  const std::vector<ChristmasBonusConfig>& GetAllBonusConfig() const { return bonusesById_; }
  const Table<ChristmasEventConfig>& GetAllEventCofig() const { return Events; }
  const ChristmasBonusConfig* GetBonusConfigByID(int id) const;
  const ChristmasEventConfig* GetEventConfigByID(int id) const;
  // Those of the player's user group, or the event's own when it has none.
  std::vector<UserGroup::Bundle> GetAllBundleConfig() const;
  // Good until the next one is asked for.
  const UserGroup::Bundle* GetBundleConfigByID(int id);
  const UserGroup::Bundle* GetBundleConfigByShopID(int shopId);  // at its full price or for less

 private:
  std::vector<ChristmasBonusConfig> bonusesById_;
  std::vector<UserGroup::Bundle> found_;  // among these
};

}  // namespace Vantrel::Config
