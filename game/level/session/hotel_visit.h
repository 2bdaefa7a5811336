// The player's way between hotels and levels.
#pragma once

namespace Vantrel {

struct HotelVisit {
  static void EnterMap(int mapId);  // its hotel, with the main screen; an unknown map: the first one
  static int CalMoney();            // coins that the level pays when it is won
  static void PassLevel();
  static void ClearLevel();
  static void QuitLevel();          // back to the main screen
};

}  // namespace Vantrel
