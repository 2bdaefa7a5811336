// The chests of a hotel's chapters: a level that is won may open one, and each is given once. Chapters go on behind the designed
// levels, with the chests of the last one.
//
//   for (const auto& level : rewards.GetAllCanGet()) Show(level.Reward);
//   rewards.GetReward();
#pragma once

#include <memory>
#include <vector>

#include "game/config/rows/world_rows.h"
#include "game/sdk/storage/records/hotel_map.h"

namespace Vantrel {

enum class eLevelRewardStatus { Cant, Got, Can };  // not won yet, given, waiting

class HotelLevelRewardModel {
 public:
  using Rows = std::vector<Config::LevelChapterConfig>;
  explicit HotelLevelRewardModel(int mapId);  // of the map whose tables are loaded

  int CurChapter = 1;  // moves on when all its chests were given
  const Rows& GetCfgsByChapter() const { return rows_; }  // its levels, with and without a chest
  float GetCurProgress() const;                           // through it, 0 .. 1
  int GetCurPassLevel() const;                            // the number of the level that was won last
  bool IsChapterGotAll() const;
  bool IsLastReward(int levelNumber) const;               // its chest is the chapter's last

  bool IsGot(int levelId) const;
  eLevelRewardStatus GetStatus(int levelNumber) const;
  Rows GetAllCanGet() const;  // of this chapter and later ones
  void GetReward();           // gives all of them

 private:
  Rows RowsOf(int chapter) const;
  void ReadChapter(int chapter);
  void MoveOnWhenGotAll();
  int mapId_;
  std::shared_ptr<StorageHotelMap> map_;
  Rows rows_;
};

}  // namespace Vantrel
