// How far the player has come, as the profile keeps it.
#pragma once

namespace Vantrel {

struct PlayerProgress {
  static int MaxLevel();  // the highest level that was reached
  static void SetMaxLevel(int levelId);
  static int MaxWorldID();  // of the highest open map; 0 when there is none
  static int WorldIdMax();
  static void SetWorldIdMax(int worldId);
  static int MaxRoundId();
  static void SetMaxRoundId(int roundId);
  static int LastFightLevelId();
  static void SetLastFightLevelId(int levelId);
  static bool IsPlayANewGameResetDecoFlag();
  static void SetIsPlayANewGameResetDecoFlag(bool flag);
};

}  // namespace Vantrel
