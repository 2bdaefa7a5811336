// The player's way between hotels and levels.
#pragma once

namespace Vantrel {
enum class eFaildConditionType : int;
}
namespace Vantrel::Config {
struct HotelWorldMapConfig;
}

namespace Vantrel::HotelVisit {

void EnterMap(int mapId);  // its hotel, with the main screen; an unknown map: the first one
int CalMoney();            // coins that the level pays when it is won
int PayForRule(const Config::HotelWorldMapConfig& map, eFaildConditionType rule);  // so much of them for one that was kept
void PassLevel();
void ClearLevel();
void QuitLevel();          // back to the main screen

}  // namespace Vantrel::HotelVisit
